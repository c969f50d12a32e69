import { ref } from 'vue'
import { useRouter } from 'vue-router'
import { useApi } from '@/api'
import { useConfirm } from '@/composables/useConfirm'
import { useMe } from '@/composables/useMe'
import type { Message } from '@/records/message'
import { useComposeStore, type Draft } from '@/store/compose'
import { twem } from '@/utils/emoji'
import { descriptionOf } from '@/utils/posts'
import { WIZARDS } from './wizards'

// A rejected post goes back to the community that asked for changes.
const communityOf = ({ groups }: Message) =>
  (groups?.find(({ collection }) => collection === 'Rejected') ?? groups?.[0])?.groupid ?? null

/** Copies one of the member's own posts into the posting wizard, for "Repost" and "Edit and Resend". */
export function useRepost() {
  const api = useApi()
  const compose = useComposeStore()
  const router = useRouter()
  const { myid } = useMe()
  const { confirm } = useConfirm()
  const reposting = ref(false)

  async function mayReplaceDrafts(copy: Draft) {
    const isUntouchedCopy = ({ id, item, description }: Draft) =>
      id === copy.id && item === copy.item && description === copy.description
    const hasOthers = Object.values(compose.messages).some(
      (draft) => compose.hasContent(draft.id) && !isUntouchedCopy(draft),
    )
    return (
      !hasOthers ||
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
    const type = post.type === 'Offer' ? 'Offer' : 'Wanted'
    const copy: Draft = {
      id,
      savedBy: myid.value,
      type,
      item: twem(post.item?.name ?? '').trim(),
      description: descriptionOf(post).trim() || null,
      availablenow: Math.max(1, post.availablenow ?? 1),
    }
    if (!(await mayReplaceDrafts(copy))) return false

    compose.clearMessages()
    compose.setMessage(copy)
    compose.setAttachmentsForMessage({ id, attachments: post.attachments ?? [] })
    if (post.location) compose.setPostcode(postcode ?? null)
    compose.setGroup(communityOf(post))
    await router.push(WIZARDS[type].path)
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
