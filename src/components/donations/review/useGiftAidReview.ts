import { computed, reactive } from 'vue'
import { useApi } from '@/api'
import { useChange } from '@/composables/useChange'
import type { GiftAid } from '@/records/donation'
import { isBlank } from '@/utils/rules'
import { hasSpace } from '../hasSpace'
import { unlessMade } from '@/store/unlessMade'

const UNCHANGED = { period: null, fullname: null, homeaddress: null, postcode: null, housenameornumber: null }

/** A reviewer's corrections to one declaration, and their decision. Each action resolves to whether it succeeded. */
export function useGiftAidReview({ id, fullname, homeaddress, postcode, housenameornumber }: GiftAid) {
  const { giftaid } = useApi()
  const { busy, failure, run } = useChange()

  const draft = reactive({
    fullname,
    homeaddress,
    postcode: postcode ?? null,
    housenameornumber: housenameornumber ?? null,
  })
  /** What the server holds. It is unknown after a failed save. */
  let stored: string | undefined = JSON.stringify(draft)

  const invalid = computed(() => ({
    name: !hasSpace(draft.fullname),
    house: isBlank(draft.housenameornumber),
    postcode: !hasSpace(draft.postcode),
  }))

  async function saveDraft() {
    const sent = { ...draft }
    stored = undefined
    // The member may have changed what it covers meanwhile, or withdrawn their consent.
    await giftaid.edit({ id, period: null, ...sent, reviewed: false })
    stored = JSON.stringify(sent)
  }

  async function approve() {
    if (JSON.stringify(draft) !== stored) await saveDraft()
    await decide({ reviewed: true })
  }

  const decide = (decision: { reviewed: boolean; deleted?: boolean }) =>
    unlessMade(
      giftaid.edit({ id, ...UNCHANGED, ...decision }),
      async (isLost) => isLost && !(await giftaid.list()).some((waiting) => waiting.id === id),
    )

  return {
    draft,
    invalid,
    busy,
    failure,
    save: () => run(saveDraft),
    approve: () => run(approve),
    giveUp: () => run(() => decide({ reviewed: false, deleted: true })),
  }
}
