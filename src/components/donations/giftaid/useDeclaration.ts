import { dequal } from 'dequal/lite'
import { computed, ref, watch } from 'vue'
import { useApi } from '@/api'
import type { Declaration } from '@/api/GiftAidAPI'
import { useMergedEdit } from '@/composables/useMergedEdit'
import type { GiftAidPeriod } from '@/records/donation'
import { unlessMade } from '@/store/helpers/unlessMade'
import { takeIn } from '@/utils/mergeEdits'
import { isBlank } from '@/utils/rules'

const OLD_PERIODS: GiftAidPeriod[] = ['Since', 'This', 'Future']

/** What reviewers correct. What the consent covers is only for the member to say. */
const DETAILS = { fullname: 'name', homeaddress: 'home address' }

const draftOf = (declaration?: Declaration | null): Declaration => ({
  period: declaration?.period ?? 'Past4YearsAndFuture',
  fullname: declaration?.fullname ?? '',
  homeaddress: declaration?.homeaddress ?? '',
})

/** A member's draft of their Gift Aid declaration, which reviewers may correct meanwhile. */
export function useDeclaration(stored: () => Declaration | null | undefined) {
  const { giftaid } = useApi()
  const merge = useMergedEdit<Pick<Declaration, keyof typeof DETAILS>>('declaration', DETAILS)
  let before = draftOf(stored())

  const giftAidAllowed = ref(before.period !== 'Declined')
  /** What the consent covers. It is kept while consent is switched off. */
  const covers = ref<GiftAidPeriod>(giftAidAllowed.value ? before.period : 'Past4YearsAndFuture')
  const fullname = ref(before.fullname)
  const homeaddress = ref(before.homeaddress)
  /** The older choices are offered only to those who once made one of them. */
  const oldoptions = computed(() =>
    [stored()?.period, covers.value].some((one) => one && OLD_PERIODS.includes(one)),
  )
  /** The server's last answer, for as long as the choice on show is the one that it was about. */
  const lastChange = ref<'saved' | 'removed'>()
  watch([giftAidAllowed, covers], () => (lastChange.value = undefined), { flush: 'sync' })

  const valid = computed(() => !isBlank(fullname.value) && !isBlank(homeaddress.value))

  // Declining needs a name and an address too. Once shown for that, they stay while they are being typed.
  const detailsMissing = ref(!valid.value)
  watch(giftAidAllowed, () => (detailsMissing.value = !valid.value))
  const showDetails = computed(() => giftAidAllowed.value || detailsMissing.value)

  const draft = (): Declaration => ({
    period: giftAidAllowed.value ? covers.value : 'Declined',
    fullname: fullname.value,
    homeaddress: homeaddress.value,
  })

  function show(declaration: Declaration) {
    giftAidAllowed.value = declaration.period !== 'Declined'
    if (giftAidAllowed.value) covers.value = declaration.period
    fullname.value = declaration.fullname
    homeaddress.value = declaration.homeaddress
  }

  watch(stored, (current) => {
    const names = { ...DETAILS, period: 'consent' }
    show(takeIn(names, { before, mine: draft(), theirs: draftOf(current) }))
  })

  async function save() {
    lastChange.value = undefined
    const mine = { ...draft(), fullname: fullname.value.trim() }
    const current = await giftaid.get()
    const edit = current ? await merge(before, mine, draftOf(current)) : { merged: mine }
    if (!edit) return false
    const sent = { ...edit.merged, period: mine.period }
    await unlessMade(giftaid.save(sent), async () => dequal(draftOf(await giftaid.get()), sent))
    show(sent)
    before = draft()
    lastChange.value = 'saved'
  }

  async function remove() {
    lastChange.value = undefined
    await unlessMade(giftaid.remove(), async () => !(await giftaid.get()))
    fullname.value = ''
    homeaddress.value = ''
    covers.value = oldoptions.value ? 'Since' : 'Past4YearsAndFuture'
    before = draft()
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
