import { promiseTimeout } from '@vueuse/core'
import { inject, provide, watch, type InjectionKey } from 'vue'
import { useApi } from '@/api'
import { ExplainedError } from '@/api/errors'
import { draftOf, POST_FIELDS, type PostDraft } from '@/components/compose/edit/postDraft'
import { useDecision } from '@/composables/useDecision'
import type { Message } from '@/records/message'
import { useAuthStore } from '@/store/auth'
import { useMessagesStore } from '@/store/messages'
import { describeChange } from '@/utils/describeChange'
import { twem } from '@/utils/emoji'
import { itemAndPlace, posterOf } from '@/utils/posts'
import { showToast } from '@/utils/toasts'
import { awaitsReview } from '../edits/edits'

// They don't say who did it: after a lost answer it may have been the moderator's own press.
const EVENTS: Record<string, string> = {
  Approved: 'has been approved',
  Rejected: 'has been rejected',
  Pending: 'has gone back to Pending',
}

const { left: _, ...names } = POST_FIELDS

/** A subject without the type, which is a field of its own. */
function withoutType(subject: string) {
  const { item, place } = itemAndPlace(subject)
  return `${item} ${place}`
}

/** What bears on a decision about a post on one of its communities. */
function factsOf(post: Message, groupid?: number) {
  const { location, subject, ...content } = draftOf(post)
  const entry = post.groups?.find((one) => one.groupid === groupid)
  const outcome = post.outcomes?.[0]?.outcome
  const state = [EVENTS[entry?.collection ?? ''] ?? 'has been taken off the community']
  if (outcome) state.push(`has been marked as ${outcome.toUpperCase()}`)
  if (!awaitsReview(post)) state.push('has had its edit reviewed')
  return {
    id: post.id,
    ...content,
    location,
    // Where there is a place, the subject repeats the other fields.
    subject: location ? '' : withoutType(subject),
    heldby: post.heldby,
    state,
  }
}

/** Says what has become of a post on a community since it was read. */
export const describeEvent = (seen: Message, now?: Message, groupid?: number) =>
  describeChange('post', {}, factsOf(seen, groupid), now && factsOf(now, groupid), useAuthStore().user?.id)

/**
 * For an edit of a post that a colleague may deal with meanwhile. The function that it returns gets the post as it is
 * now, and throws once for each thing that has become of it.
 */
export function createEventCheck(post: Message, groupid?: number) {
  let seen = { ...post }
  return (now?: Message) => {
    const event = describeEvent(seen, now, groupid)
    if (now) seen = now
    if (event) throw new ExplainedError(event)
  }
}

// On a slow phone the request would hold up the change to the next card.
const CHECK_AFTER_MS = 1000

/** Says what speaks against a poster's posts on a community. */
function exclusionOf(post: Message, groupid: number) {
  const memberof = posterOf(post)?.memberof
  const membership = memberof?.find(({ id }) => id === groupid)
  if (memberof && !membership) return ['is from somebody who has left the community']
  const isBarred = membership?.ourpostingstatus === 'PROHIBITED'
  return isBarred ? ["is from somebody who has been set to “Can't Post”"] : []
}

/**
 * For a post that was approved from a copy of a few seconds ago. Reads it again, and says if what went out is not what
 * the moderator has seen.
 */
export function useApprovalCheck() {
  const api = useApi()
  return async function check(seen: Message, groupid: number) {
    await promiseTimeout(CHECK_AFTER_MS)
    const now = await api.message.fetch({ id: seen.id, messagehistory: true })
    const [before, after] = [seen, now].map((post) => {
      const { state, ...facts } = factsOf(post, groupid)
      return { ...facts, state: [...state, ...exclusionOf(post, groupid)] }
    })
    before!.state.push(EVENTS.Approved!)
    const change = describeChange('post', names, before!, after)
    if (!change) return
    showToast({
      title: 'You have approved a post that has changed',
      text: `"${twem(seen.subject)}": ${change}`,
      variant: 'danger',
      link: `/tendrix/message/${seen.id}`,
    })
  }
}

/** Checks decisions about a post on a community. */
export function usePostDecision(post: () => Message, groupid: () => number | undefined) {
  const messages = useMessagesStore()
  const decision = useDecision({
    noun: 'post',
    names,
    shown: () => factsOf(post(), groupid()),
    async read(quick) {
      const [{ id }, about] = [post(), groupid()]
      await messages[quick ? 'keepFresh' : 'reread'](id)
      const current = messages.get(id)
      return current && factsOf(current, about)
    },
  })

  /** What speaks against the poster, as far as the moderator knows. */
  let known: string[] = []
  function readExclusion() {
    const about = groupid()
    return about ? exclusionOf(messages.get(post().id) ?? post(), about) : []
  }
  watch(groupid, () => (known = readExclusion()), { immediate: true })

  /** `approves` is for what puts the post out: a colleague may have barred its poster meanwhile. */
  function decide<Result>(step: () => Promise<Result>, { quick = false, approves = false } = {}) {
    const checked = async () => {
      const before = known
      known = readExclusion()
      const exclusion = known.find((one) => !before.includes(one))
      if (exclusion) throw new ExplainedError(`This post ${exclusion} meanwhile.`)
      return step()
    }
    return decision.decide(approves ? checked : step, { quick })
  }

  /** What this person has changed in the post's editor is no news to them. */
  function acceptEdit({ subject, ...others }: Partial<PostDraft>) {
    decision.accept(() => (subject ? { ...others, subject: withoutType(subject) } : others))
  }

  return { ...decision, decide, acceptEdit }
}

export type PostDecision = ReturnType<typeof usePostDecision>

const DECISION: InjectionKey<PostDecision> = Symbol('decision')

/** The same for a card, whose buttons find it with `useCardDecision`. */
export function provideDecision(...about: Parameters<typeof usePostDecision>) {
  const decision = usePostDecision(...about)
  provide(DECISION, decision)
  return decision
}

export const useCardDecision = () => inject(DECISION)!
