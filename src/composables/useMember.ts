import type { UserChanges } from '@/api/UserAPI'
import { refreshAfterChange } from '@/store/cache'
import { useMembersStore } from '@/store/members'
import { useMessagesStore } from '@/store/messages'
import { useSpammersStore } from '@/store/spammers'
import { useUserStore } from '@/store/user'

/** For what moderators change about somebody: all the cards that show the person follow. */
export function useMember() {
  const users = useUserStore()
  const members = useMembersStore()
  const spammers = useSpammersStore()
  const messages = useMessagesStore()

  function showMember(id: number) {
    const user = users.get(id)
    if (!user) return
    members.updatePerson(user)
    spammers.updateComments(user)
    messages.updatePoster(user)
  }

  /** Reads somebody's record again. */
  async function refreshMember(id: number) {
    await users.fetch({ id, info: true })
    showMember(id)
  }

  return {
    refreshMember,
    async editMember(changes: UserChanges) {
      const isHeld = !!users.get(changes.id)
      await users.edit(changes)
      // The store refreshes only those it holds.
      if (isHeld) showMember(changes.id)
      else await refreshAfterChange(refreshMember(changes.id))
    },
  }
}
