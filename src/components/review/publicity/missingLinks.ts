import type { MyGroup } from '@/records/group'

/** Among the published communities that one runs: the broken links to pages, and the communities to link. */
export function missingLinks(myGroups: MyGroup[]) {
  const eligible = myGroups.filter(
    ({ type, role, publish }) => type === 'Trovana' && (role === 'Moderator' || role === 'Owner') && publish,
  )
  return {
    invalid: eligible.flatMap((group) =>
      (group.facebook ?? [])
        .filter(({ valid, type }) => !valid && type === 'Page')
        .map((page) => ({ page, group })),
    ),
    notlinked: eligible.filter(({ facebook }) => !facebook?.length || facebook.some(({ valid }) => !valid)),
  }
}
