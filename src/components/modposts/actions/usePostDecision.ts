import { inject, provide, watch, type InjectionKey } from 'vue'
import { ExplainedError } from '@/api/errors'
import type { PostDraft } from '@/components/compose/edit/postDraft'
import { useDecision } from '@/composables/useDecision'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { useLostRole } from './useLostRole'
import { exclusionOf, factsOf, POST_NAMES, withoutType } from './postFacts'

/** Checks decisions about a post on a community. */
export function usePostDecision(post: () => Message, groupid: () => number | undefined) {
  const messages = useMessagesStore()
  const describeLoss = useLostRole()
  const decision = useDecision({
    noun: 'post',
    names: POST_NAMES,
    shown: () => factsOf(post(), groupid()),
    async read(quick) {
      const [{ id }, about] = [post(), groupid()]
      await messages[quick ? 'keepFresh' : 'reread'](id)
      const current = messages.get(id)
      const loss = !current && (await describeLoss(about))
      if (loss) throw new ExplainedError(loss)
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
