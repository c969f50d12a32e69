import { computed, ref, watch } from 'vue'
import { useApi } from '@/api'
import type { Declaration } from '@/api/GiftAidAPI'
import type { GiftAidPeriod } from '@/records/donation'
import { isBlank } from '@/utils/rules'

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
  const lastChange = ref<'saved' | 'removed'>()

  const valid = computed(() => !isBlank(fullname.value) && !isBlank(homeaddress.value))

  // Declining needs a name and an address too. Once shown for that, they stay while they are being typed.
  const detailsMissing = ref(!valid.value)
  watch(giftAidAllowed, () => (detailsMissing.value = !valid.value))
  const showDetails = computed(() => giftAidAllowed.value || detailsMissing.value)

  async function save() {
    lastChange.value = undefined
    await giftaid.save({
      period: giftAidAllowed.value ? covers.value : 'Declined',
      fullname: fullname.value,
      homeaddress: homeaddress.value,
    })
    lastChange.value = 'saved'
  }

  async function remove() {
    await giftaid.remove()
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
