/*
 * Keeps an editable copy of a pending mail beside the one in the store, and merges the two when it
 * is saved or approved. The values found at setup stay the common base: whether the draft is
 * edited, what colleagues have changed and what gets merged are all judged against them. Saving
 * rereads the mails first and then takes the same path as approving, which sends its own request
 * only if that path was not called off.
 */
import { computed, ref, watch } from 'vue'
import { ExplainedError } from '@/api/errors'
import { useDecision } from '@/composables/useDecision'
import { useMergedEdit } from '@/composables/useMergedEdit'
import type { Admin } from '@/records/admin'
import { useAdminsStore } from '@/store/admins'
import { useUserStore } from '@/store/user'
import { describeChange } from '@/utils/describeChange'
import { isSame, takeIn } from '@/utils/mergeEdits'
import { ADMIN_FIELDS, adminDraftOf, completeLink, type AdminDraft } from './adminDraft'

/** The draft of a pending mail that colleagues may change, approve or delete meanwhile. */
export function useAdminDraft(admin: () => Admin) {
  const admins = useAdminsStore()
  const users = useUserStore()
  const merge = useMergedEdit<AdminDraft>('ADMIN', ADMIN_FIELDS)

  const before = adminDraftOf(admin())
  const draft = ref({ ...before })
  const isEdited = computed(() => !isSame(draft.value, before))

  const nameOf = (id: number) => users.get(id)?.displayname ?? 'Another volunteer'
  const factsOf = ({ id, heldby, pending, ...content }: Admin) => ({
    id,
    ...adminDraftOf(content),
    heldby: heldby ? { id: heldby, displayname: nameOf(heldby) } : null,
    state: pending ? 'has gone back to Pending' : 'has been approved',
  })

  async function read() {
    const { id } = admin()
    await admins.reread()
    return admins.get(id)
  }

  const { decide, changed, accept } = useDecision({
    noun: 'ADMIN',
    names: ADMIN_FIELDS,
    shown: () => factsOf(admin()),
    async read() {
      const current = await read()
      return current && factsOf(current)
    },
  })

  // The form shows what colleagues have changed, except in fields that were changed here too.
  watch(
    () => adminDraftOf(admin()),
    (theirs) => (draft.value = takeIn(ADMIN_FIELDS, { before, mine: draft.value, theirs })),
  )

  /** Why nothing can be saved any more. */
  const refusal = computed(() => {
    // A mail that has left the store gives a reason just as one that is no longer pending does.
    const current = admins.get(admin().id)
    if (current?.pending) return undefined
    return describeChange('ADMIN', {}, {}, current && { state: factsOf(current).state })
  })

  async function saveOver(current?: Admin) {
    if (refusal.value) throw new ExplainedError(refusal.value)
    // Comes before the merge, so that the completed link is the one compared and sent.
    completeLink(draft.value)
    const edit = await merge(before, draft.value, current && adminDraftOf(current))
    if (!edit) return false
    accept(() => edit.changes)
    // The mail is there by now, since `refusal` throws above when the store lacks it. A draft
    // without changes sends nothing.
    if (Object.keys(edit.changes).length) await admins.edit({ id: current!.id, ...edit.changes, pending: 1 })
  }

  function approve() {
    const { id } = admin()
    // A finished save gives undefined and a merge without an edit gives false, so a plain truth
    // test here would block every approval.
    return decide(async () => (await saveOver(admins.get(id))) !== false && admins.approve({ id }))
  }

  return {
    draft,
    isEdited,
    discard: () => (draft.value = { ...before }),
    refusal,
    changed,
    decide,
    approve,
    save: async () => saveOver(await read()),
  }
}
