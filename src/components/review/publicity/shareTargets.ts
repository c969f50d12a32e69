import type { Group } from '@/records/group'
import type { SocialAction } from '@/records/publicity'
import { compareNames } from '@/utils/compareNames'

/** A linked page on which an item can be shared. */
export interface ShareTarget {
  groupid: number
  uid: number
  label: string
  /** The item has been shared or hidden there. */
  actioned: boolean
}

/** The pages of one's communities that an item names, by community. Several of one community are named too. */
export function shareTargets(
  { uids }: SocialAction,
  myGroups: Group[],
  actioned: number[] = [],
): ShareTarget[] {
  return myGroups
    .filter(({ type }) => type === 'Trovana')
    .flatMap(({ id, namedisplay, facebook }) =>
      (facebook ?? [])
        .filter(({ uid }) => uids.includes(uid))
        .map(({ uid, name }, _, pages) => ({
          groupid: id,
          uid,
          label: pages.length > 1 ? `${namedisplay} (${name})` : namedisplay,
          actioned: actioned.includes(uid),
        })),
    )
    .sort((a, b) => compareNames(a.label, b.label))
}
