import { until } from '@vueuse/core'
import { onMounted } from 'vue'
import { aimsAreDue } from '@/components/console/aimsAreDue'
import { typingPause } from '@/composables/typingPause'
import { useDialog } from '@/composables/useDialog'
import { useMe } from '@/composables/useMe'
import { useSettings } from '@/composables/useSettings'
import { useMiscStore } from '@/store/misc'
import { groupToAskAbout, mayAsk } from './affiliation'

/** The occasional dialogs for a moderator who opens the console; at most one per visit, once the page is `ready`. */
export function useArrivalDialog(ready: () => boolean) {
  const misc = useMiscStore()
  const { me, myGroups, fetchMe } = useMe()
  const { saveSetting } = useSettings()
  const aims = useDialog(() => import('@/components/console/ModAimsModal.vue'), { ready: typingPause })
  const affiliation = useDialog(() => import('./ModAffiliationConfirmModal.vue'), { ready: typingPause })
  const cake = useDialog(() => import('./ModCakeModal.vue'), { ready: typingPause })

  /** Shows the aims to everybody once a year, whichever device they use. */
  async function showAims() {
    // Another device may have shown them since.
    await fetchMe(['me'], true)
    if (!aimsAreDue(me.value?.settings)) return
    void aims.open()
    await saveSetting('lastaimsshow', new Date().toISOString())
  }

  onMounted(async () => {
    await until(() => !!me.value?.groups && ready()).toBe(true)

    if (aimsAreDue(me.value?.settings)) return showAims()

    if (mayAsk(misc.get('lastaffiliationask'))) {
      misc.set({ key: 'lastaffiliationask', value: Date.now() })
      const groupid = groupToAskAbout(myGroups.value)?.id
      if (groupid) return affiliation.open({ groupid })
    }
    if (!misc.get('cakeasked')) {
      misc.set({ key: 'cakeasked', value: true })
      await cake.open()
    }
  })
}
