/*
 * Lists one's communities and saves mail settings for one or all of them. Both ways of saving
 * share one function, which reads the groups again after the last change.
 */
import { computed } from 'vue'
import type { MailSettings } from '@/api/MembershipsAPI'
import { useMe } from '@/composables/useMe'
import { useMembershipsStore } from '@/store/memberships'

/** What one's communities may mail. */
export function useMyMails() {
  const memberships = useMembershipsStore()
  const { myid, myGroups, fetchMe } = useMe()
  const communities = computed(() => myGroups.value.filter(({ type }) => type === 'Trovana'))

  async function save(groupids: number[], change: MailSettings) {
    const userid = myid.value
    if (!userid) return
    // Saves one community after another. If a call rejects, the earlier ones keep the change, the
    // later ones are not tried, and the groups are not read again.
    for (const groupid of groupids) await memberships.setGroup({ userid, groupid, ...change })
    await fetchMe(['groups'])
  }

  return {
    communities,
    saveMails: (groupid: number, change: MailSettings) => save([groupid], change),
    saveAllMails: (change: MailSettings) =>
      save(
        communities.value.map(({ id }) => id),
        change,
      ),
  }
}
