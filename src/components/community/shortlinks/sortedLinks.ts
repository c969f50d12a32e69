import type { Shortlink } from '@/records/shortlink'

const keyOf = ({ nameshort }: Shortlink) => (nameshort ?? '').toLowerCase()

/** The links that lead to communities, by the community's name. */
export const sortedLinks = (links: Shortlink[]) =>
  links.filter(({ type }) => type === 'Group').sort((a, b) => keyOf(a).localeCompare(keyOf(b)))
