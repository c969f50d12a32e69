import type { Shortlink } from '@/records/shortlink'
import { compareNames } from '@/utils/compareNames'

/** The links that lead to communities, by the community's name. */
export const sortedLinks = (links: Shortlink[]) =>
  links
    .filter(({ type }) => type === 'Group')
    .sort((a, b) => compareNames(a.nameshort ?? '', b.nameshort ?? ''))
