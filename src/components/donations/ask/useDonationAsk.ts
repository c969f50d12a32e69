import { computed, onMounted, shallowRef } from 'vue'
import { useApi } from '@/api'
import { useDonationsStore } from '@/store/donations'
import { useGroupStore } from '@/store/group'
import { logFailure } from '@/utils/logFailure'

const uid = 'donation'
const FALLBACK_VARIANT = 'buttons1'

/** Chooses, once, the variant to show and whether to appeal for the group or for the whole network. */
export function useDonationAsk(groupid?: number | null) {
  const { bandit } = useApi()
  const donations = useDonationsStore()
  const groups = useGroupStore()

  /** Unset until both are chosen. `groupid` is set for a group appeal only. */
  const ask = shallowRef<{ variant: string; groupid?: number }>()
  const groupname = computed(
    () => (ask.value?.groupid && groups.get(ask.value.groupid)?.namedisplay) || 'Trovana',
  )

  async function chooseVariant() {
    const chosen = await bandit.choose({ uid }).catch(logFailure('Get variant failed'))
    return chosen ? (chosen.variant ?? '') : FALLBACK_VARIANT
  }

  async function groupToAppealFor() {
    if (!groupid) return undefined
    const [figures] = await Promise.all([
      donations.fetch({ groupid }).catch(logFailure('No donation figures')),
      groups.get(groupid) ?? groups.fetch({ id: groupid }).catch(logFailure('No group name')),
    ])
    const targetMet = figures && figures.raised > figures.target
    return targetMet ? undefined : groupid
  }

  onMounted(async () => {
    const [variant, groupid] = await Promise.all([chooseVariant(), groupToAppealFor()])
    ask.value = { variant, groupid }
    bandit.shown({ uid, variant }).catch(logFailure('Showing not recorded'))
  })

  // The donor must not see a failure here: it would look as if the donation had failed.
  function score(score: number) {
    if (ask.value)
      bandit.chosen({ uid, variant: ask.value.variant, score }).catch(logFailure('Score not recorded'))
  }

  return { ask, groupname, score }
}
