import { dequal } from 'dequal/lite'
import { computed, ref, watch } from 'vue'
import { useApi } from '@/api'
import type { Declaration } from '@/api/GiftAidAPI'
import type { GiftAidPeriod } from '@/records/donation'
import { isBlank } from '@/utils/rules'
import { unlessMade } from '@/store/helpers/unlessMade'

const OLD_PERIODS: GiftAidPeriod[] = ['Since', 'This', 'Future']

/** A member's draft of their Gift Aid declaration. */
export function useDeclaration(stored?: Declaration | null) {
  const { giftaid } = useApi()

  /** The older choices are offered only to those who once made one of them. */
  const oldoptions = !!stored && OLD_PERIODS.includes(stored.period)
  const giftAidAllowed = ref(stored?.period !== 'Declined')
  /** What the consent covers. It is kept while consent is switched off. */
  const covers = ref<GiftAidPeriod>(oldoptions ? stored.period : 'Past4YearsAndFuture')
  const fullname = ref(stored?.fullname ?? '')
  const homeaddress = ref(stored?.homeaddress ?? '')
  /** The server's last answer, for as long as the choice on show is the one that it was about. */
  const lastChange = ref<'saved' | 'removed'>()
  watch([giftAidAllowed, covers], () => (lastChange.value = undefined), { flush: 'sync' })

  const valid = computed(() => !isBlank(fullname.value) && !isBlank(homeaddress.value))

  // Declining needs a name and an address too. Once shown for that, they stay while they are being typed.
  const detailsMissing = ref(!valid.value)
  watch(giftAidAllowed, () => (detailsMissing.value = !valid.value))
  const showDetails = computed(() => giftAidAllowed.value || detailsMissing.value)

  async function save() {
    lastChange.value = undefined
    const sent: Declaration = {
      period: giftAidAllowed.value ? covers.value : 'Declined',
      fullname: fullname.value,
      homeaddress: homeaddress.value,
    }
    await unlessMade(giftaid.save(sent), async () => {
      const { period, fullname, homeaddress } = (await giftaid.get()) ?? {}
      return dequal({ period, fullname, homeaddress }, sent)
    })
    lastChange.value = 'saved'
  }

  async function remove() {
    lastChange.value = undefined
    await unlessMade(giftaid.remove(), async () => !(await giftaid.get()))
    fullname.value = ''
    homeaddress.value = ''
    covers.value = oldoptions ? 'Since' : 'Past4YearsAndFuture'
    detailsMissing.value = true
    lastChange.value = 'removed'
  }

  return {
    oldoptions,
    giftAidAllowed,
    covers,
    fullname,
    homeaddress,
    valid,
    showDetails,
    lastChange,
    save,
    remove,
  }
}
