/*
 * Keeps a reviewer's draft of one waiting declaration in step with the server, and saves or
 * decides it. Three versions are in play: `before` is the base of the corrections, `stored` is the
 * server's version as last seen, and `draft` is what the reviewer edits. New server data passes
 * through show(), which merges it into the draft against that base. Saving and approving both
 * write corrections through saveOver(), after which the merged result becomes the new base.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { useApi } from '@/api'
import { useChange } from '@/composables/useChange'
import { useDecision } from '@/composables/useDecision'
import { useKeepMounted } from '@/composables/useKeepMounted'
import { useMergedEdit } from '@/composables/useMergedEdit'
import type { GiftAid } from '@/records/donation'
import { unlessMade } from '@/store/helpers/unlessMade'
import { isSame, takeIn } from '@/utils/mergeEdits'
import { isBlank } from '@/utils/rules'
import { hasSpace } from '../hasSpace'

/**
 * Spread first into each edit, so that fields without a change go out as null.
 */
const UNCHANGED = { period: null, fullname: null, homeaddress: null, postcode: null, housenameornumber: null }

const NAMES = {
  fullname: 'name',
  homeaddress: 'home address',
  housenameornumber: 'house name or number',
  postcode: 'postcode',
}

const draftOf = ({ fullname, homeaddress, postcode, housenameornumber }: GiftAid) => ({
  fullname,
  homeaddress,
  postcode: postcode ?? null,
  housenameornumber: housenameornumber ?? null,
})
type Draft = ReturnType<typeof draftOf>

/**
 * A reviewer's corrections to one declaration, and their decision. Each action resolves to whether it succeeded.
 * `onGone` hears that it no longer waits, because the member has withdrawn it or a colleague has decided, and that nothing
 * is written in it.
 */
export function useGiftAidReview(declaration: () => GiftAid, onGone: () => void) {
  const { id } = declaration()
  const { giftaid } = useApi()
  const { busy, failure, run } = useChange()
  const merge = useMergedEdit<Draft>('declaration', NAMES)

  const stored = shallowRef(draftOf(declaration()))
  let before = { ...stored.value }
  const draft = ref({ ...before })
  const isEdited = computed(() => !isSame(draft.value, stored.value))
  useKeepMounted(isEdited, id)
  /** It no longer waits, and the corrections to it are still there. */
  const isLeft = ref(false)

  const invalid = computed(() => ({
    name: !hasSpace(draft.value.fullname),
    house: isBlank(draft.value.housenameornumber),
    postcode: !hasSpace(draft.value.postcode),
  }))

  const findWaiting = async () => (await giftaid.list()).find((waiting) => waiting.id === id)

  // `before` stays as it is here: the corrections are still unsaved, and must be compared with the
  // base that they were made from.
  function show(current: GiftAid) {
    stored.value = draftOf(current)
    draft.value = takeIn(NAMES, { before, mine: draft.value, theirs: stored.value })
  }
  watch(declaration, show)

  async function read(): Promise<Draft | undefined> {
    const current = await findWaiting()
    // Unsaved corrections keep the declaration as left; without them onGone is called at once.
    if (!current) {
      if (isEdited.value) isLeft.value = true
      else onGone()
      return undefined
    }
    show(current)
    return stored.value
  }

  const { decide, changed, accept } = useDecision<Draft>({
    noun: 'declaration',
    names: NAMES,
    shown: () => stored.value,
    read,
  })

  async function saveOver(theirs?: Draft) {
    const edit = await merge(before, draft.value, theirs)
    if (!edit) return false
    accept(() => edit.changes)
    // No request goes out when the merge finds nothing to write.
    if (Object.keys(edit.changes).length) {
      await giftaid.edit({ id, ...UNCHANGED, ...edit.changes, reviewed: false })
    }
    stored.value = edit.merged
    before = { ...edit.merged }
  }

  // The check given to unlessMade holds only when isLost is true and the declaration has left the
  // waiting list.
  const finish = (decision: { reviewed: boolean; deleted?: boolean }) =>
    unlessMade(
      giftaid.edit({ id, ...UNCHANGED, ...decision }),
      async (isLost) => isLost && !(await findWaiting()),
    )

  return {
    draft,
    changed,
    invalid,
    isLeft,
    busy,
    failure,
    save: () => run(async () => saveOver(await read())),
    // saveOver resolves to false if the merge gave no edit and to undefined once it is through, so
    // only false keeps the approval from being sent.
    approve: () =>
      run(() => decide(async () => (await saveOver(stored.value)) !== false && finish({ reviewed: true }))),
    giveUp: () => run(() => decide(() => finish({ reviewed: false, deleted: true }))),
  }
}
