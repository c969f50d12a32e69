import { useApi } from '@/api'
import { isRefusal } from '@/api/errors'
import { useMergedEdit } from '@/composables/useMergedEdit'
import { useComposeStore, type Copy } from '@/store/compose'
import { COPY_FIELDS, copyOf } from '../postCopy'
import type { WizardType } from '../wizards'

/** Takes into the drafts what volunteers have put right, since they were copied, in posts that go out again. */
export function useCorrections(type: WizardType) {
  const api = useApi()
  const compose = useComposeStore()
  const merge = useMergedEdit<Copy>('post', COPY_FIELDS)

  async function fetchCopy(id: number) {
    try {
      return copyOf(await api.message.fetch({ id }))
    } catch (error) {
      // What was written for a post that is gone goes out as a new one.
      if (!isRefusal(error)) throw error
    }
  }

  /** Resolves to false if the person declines to replace what somebody else has written. */
  return async function takeCorrections() {
    for (const draft of compose.getDrafts(type)) {
      const current = draft.original && (await fetchCopy(draft.id))
      if (!current) continue
      const mine = compose.copyOf(draft)
      const edit = await merge(draft.original!, mine, current)
      if (!edit) return false
      const { place } = edit.merged
      if (place && place !== mine.place) {
        compose.setPostcode((await api.location.findPostcode(place)) ?? null)
      }
      compose.setMerged(draft, edit.merged, current)
    }
    return true
  }
}
