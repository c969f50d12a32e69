import { watch } from 'vue'
import { firstPageLoaded } from '@/api/firstPage'
import { useMe } from '@/composables/useMe'
import { usePoll } from '@/composables/usePoll'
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
  const { fetchMe, myid, loggedIn } = useMe()

  const askForWork = usePoll(async () => {
    await firstPageLoaded()
    if (loggedIn.value) await fetchMe(['work'], true)
  }, PAUSE)

  // Configurations are large and seldom change, so fetch them once per person, retrying until that succeeds.
  let configuredFor: number | undefined
  const askForConfigs = usePoll(async () => {
    await firstPageLoaded()
    const id = myid.value
    if (!id || id === configuredFor) return
    await modconfigs.fetch()
    configuredFor = id
  }, PAUSE)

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
