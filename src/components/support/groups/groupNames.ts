/*
 * Compares, combines and sorts the short and display names of groups.
 */
import type { Group } from '@/records/group'
import { compareNames } from '@/utils/compareNames'

type Named = Pick<Group, 'nameshort' | 'namedisplay'>

/**
 * Both 'Upper-Ash_Trovana' and 'upper ash trovana' become 'upperashtrovana', so they count as the
 * same name. A missing name gives undefined.
 */
const canonGroupName = (name?: string | null) => name?.toLowerCase().replace(/[-_ ]/g, '')

/** Whether the display name says more than the short name does. */
export const namesDiffer = ({ nameshort, namedisplay }: Named) =>
  !!namedisplay && canonGroupName(nameshort) !== canonGroupName(namedisplay)

export const entryText = (group: Named) =>
  namesDiffer(group) ? `${group.nameshort} / ${group.namedisplay}` : group.nameshort

export const byShortName = (a: Named, b: Named) => compareNames(a.nameshort, b.nameshort)
