import { watch } from 'vue'
import { readAgain } from '@/api/connection'
import { firstPageLoaded } from '@/api/firstPage'
import { useMe } from '@/composables/useMe'
import { useReadAgain } from '@/composables/useReadAgain'
import { usePoll } from '@/composables/usePoll'
import { useAuthStore } from '@/store/auth'
import { useChatsStore } from '@/store/chats'
import { useModConfigsStore } from '@/store/modconfigs'

const PAUSE = 30_000

/**
 * Keeps up to date what every page of the console needs: the counts of waiting work, the chats, and the
 * moderator's configurations.
 */
export function useConsoleData() {
  const chats = useChatsStore()
  const modconfigs = useModConfigsStore()
  const auth = useAuthStore()
  const { fetchMe, me, myid, loggedIn, moderated } = useMe()

  /** Communities of which a server's counts and roles never agree. */
  const settled = new Set<number>()

  /** The communities where the counts show that one has gained or lost a moderator's role. */
  function changedRoles() {
    const mine = moderated.value.map(({ id }) => id)
    const counted = auth.countedGroups ?? mine
    const differ = (id: number) => mine.includes(id) !== counted.includes(id)
    return [...mine, ...counted].filter((id) => differ(id) && !settled.has(id))
  }

  const askForWork = usePoll(async () => {
    await firstPageLoaded()
    if (!loggedIn.value) return
    await fetchMe(['work'], true)
    if (!me.value?.groups || !changedRoles().length) return
    await fetchMe(['me', 'groups', 'work'], true)
    for (const id of changedRoles()) settled.add(id)
  }, PAUSE)

  // Configurations are large and seldom change, so fetch them once per person, retrying until that succeeds, and when
  // somebody comes back to the app.
  let configuredFor: number | undefined
  const askForConfigs = usePoll(async () => {
    await firstPageLoaded()
    const id = myid.value
    if (!id || id === configuredFor) return
    await modconfigs.fetch()
    configuredFor = id
  }, PAUSE)
  useReadAgain(() => {
    configuredFor = undefined
    return askForConfigs()
  })

  // With another role, the lists on show have other entries, and there are other configurations to choose from.
  watch(
    () => me.value?.groups && moderated.value.map(({ id }) => id).join(),
    (_, before) => {
      if (before !== undefined) readAgain()
    },
  )
  watch([myid, loggedIn], () => {
    void askForWork()
    void askForConfigs()
  })
  watch(
    myid,
    async () => {
      await firstPageLoaded()
      if (myid.value) void chats.fetchLatestChats()
    },
    { immediate: true },
  )
}
