import { useApi } from '@/api'
import { isRefusal } from '@/api/errors'
import { useMergedEdit } from '@/composables/useMergedEdit'
import { useComposeStore } from '@/store/compose'
import type { PostForm } from '@/store/helpers/draft'
import { FORM_FIELDS, formOfPost } from '../postForm'
import type { WizardType } from '../wizards'

/** Takes into the drafts what volunteers have put right, since they were copied, in posts that go out again. */
export function useCorrections(type: WizardType) {
  const api = useApi()
  const compose = useComposeStore()
  const merge = useMergedEdit<PostForm>('post', FORM_FIELDS)

  /** The post as it is by now, with its postcode. Nothing if it is gone: what was written goes out as a new one. */
  async function fetchCurrent(id: number) {
    try {
      const current = formOfPost(await api.message.fetch({ id }))
      return { current, postcode: current.place && (await api.location.findPostcode(current.place)) }
    } catch (error) {
      if (!isRefusal(error)) throw error
    }
  }

  /** Resolves to false if the person declines to replace what somebody else has written. */
  return async function takeCorrections() {
    for (const { id, original: before } of compose.getDrafts(type)) {
      const found = before && (await fetchCurrent(id))
      // The form may have been changed while the post was read.
      const draft = compose.getMessage(id)
      if (!found || !draft) continue
      const mine = compose.formOf(draft)
      const edit = await merge(before, mine, found.current)
      if (!edit) return false
      if (found.postcode && edit.merged.place !== mine.place) compose.setPostcode(found.postcode)
      compose.setMerged(draft, edit.merged, found.current)
    }
    return true
  }
}
