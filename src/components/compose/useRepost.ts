import { ref } from 'vue'
import { useRouter } from 'vue-router'
import { useApi } from '@/api'
import { useConfirm } from '@/composables/useConfirm'
import { useMe } from '@/composables/useMe'
import { useComposeStore } from '@/store/compose'
import { WRITTEN } from '@/store/helpers/draft'
import { pick } from '@/utils/pick'
import { formOfPost } from './postForm'
import { WIZARDS } from './wizards'

/** Copies one of the member's own posts into the posting wizard, for "Repost" and "Edit and Resend". */
export function useRepost() {
  const api = useApi()
  const compose = useComposeStore()
  const router = useRouter()
  const { myid } = useMe()
  const { confirm } = useConfirm()
  const reposting = ref(false)

  async function mayReplaceDrafts() {
    const hasDraft = Object.values(compose.messages).some(
      (draft) => compose.hasContent(draft.id) && !compose.isUntouched(draft),
    )
    return (
      !hasDraft ||
      confirm({
        title: 'Discard your draft?',
        message: "You've started writing a post. If you go on, it will be lost.",
        ok: 'Discard draft',
        danger: true,
      })
    )
  }

  async function openWizard(id: number) {
    // Everything that can fail comes before the drafts are touched.
    const post = await api.message.fetch({ id })
    const postcode = post.location && (await api.location.findPostcode(post.location.name))
    if (!(await mayReplaceDrafts())) return false

    const type = post.type === 'Offer' ? 'Offer' : 'Wanted'
    const original = formOfPost(post)
    compose.clearMessages()
    compose.setMessage({ id, savedBy: myid.value, type, ...pick(original, WRITTEN), original })
    compose.setAttachmentsForMessage({ id, attachments: original.photos })
    if (post.location) compose.setPostcode(postcode ?? null)
    compose.setGroup(original.group)
    await router.push({ path: WIZARDS[type].path, state: { repost: id } })
    return true
  }

  /** Resolves to whether the wizard was opened, and rejects if the post or its place can't be fetched. */
  async function repost(id: number) {
    if (reposting.value) return false
    reposting.value = true
    try {
      return await openWizard(id)
    } finally {
      reposting.value = false
    }
  }

  return { repost, reposting }
}
