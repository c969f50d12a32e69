import { isRefusal } from '@/api/errors'
import type { PostType } from '@/records/post'
import { logFailure } from '@/utils/logFailure'
import { useAuthStore } from '../auth'
import type { useComposeStore } from '../compose'
import { differs, isRepost, type Draft, type PostForm } from './draft'
import { PostedBeforeError, Posting, type Content, type Result } from './posting'

type ComposeStore = ReturnType<typeof useComposeStore>

/** Posts the drafts of a type, one after the other. Each that is out leaves the drafts, so another try posts the rest. */
export async function postDrafts(compose: ComposeStore, type: PostType) {
  const auth = useAuthStore()
  await Promise.all(compose.getDrafts(type).map((draft) => renewIfGone(compose, draft)))
  // The content is fixed here: signing a new member in must not change the posts that follow. An item that was only
  // begun, in another tab, stays there.
  const drafts = compose
    .getDrafts(type)
    .filter(({ id }) => compose.isComplete(id))
    .map((draft) => ({ draft, form: compose.formOf(draft), content: compose.contentOf(draft) }))

  for (const [i, { draft, form, content }] of drafts.entries()) {
    compose.setProgress((100 * (i + 0.5)) / drafts.length)
    const result = await postingOf(compose, draft, { ...content, isMember: !!auth.user }).post()
    compose.setProgress((100 * (i + 1)) / drafts.length)
    keepResult(compose, draft, form, result)
    if (result.outdated) throw new PostedBeforeError()
    if (result.newpassword) {
      const { email } = content
      await auth.login({ email, password: result.newpassword }).catch(logFailure('Not signed in'))
    }
  }
}

// The wizard's pages take turns, since a late result for one would be taken for the next draft's.
let lastSettling = Promise.resolve()

export function settleDrafts(compose: ComposeStore, type: PostType) {
  const settling = lastSettling.catch(() => {}).then(() => settleInTurn(compose, type))
  lastSettling = settling
  return settling
}

async function settleInTurn(compose: ComposeStore, type: PostType) {
  for (const draft of compose.getUnsettled(type)) {
    const form = compose.formOf(draft)
    try {
      const result = await postingOf(compose, draft, compose.contentOf(draft)).settle()
      if (result) keepResult(compose, draft, form, result)
    } catch (error) {
      // The form shows it again, to be put right.
      if (!isRefusal(error)) throw error
    }
  }
}

const postingOf = (compose: ComposeStore, { id, attempt }: Draft, content: Content) =>
  new Posting(compose.$api, content, attempt, (attempt) => compose.setAttempt({ id, attempt }))

/** Lists a post that is out. Its draft goes, unless it says something else by now. */
function keepResult(compose: ComposeStore, { id }: Draft, sent: PostForm, { outdated, ...posted }: Result) {
  compose.addPosted(posted)
  const draft = compose.getMessage(id)
  const isRewritten = !!draft && differs(sent, compose.formOf(draft))
  // What was written after an earlier try is a post of its own.
  if (outdated) compose.setAttempt({ id })
  // What is being written in another tab stays, with the attempt: the next step there finds that this is out, and says so.
  else if (!isRewritten) compose.clearMessage({ id })
}

/** What was written for a post that is deleted by now can still go out as a new one. */
async function renewIfGone(compose: ComposeStore, draft: Draft) {
  // A visitor can't see all posts. The server will ask for the sign-in.
  if (!isRepost(draft) || draft.attempt || !useAuthStore().user) return
  const isGone = await compose.$api.message.fetch({ id: draft.id }, false).then(() => false, isRefusal)
  if (!isGone) return
  const { attempt, savedBy, original, ...written } = draft
  compose.renumber(written, compose.nextId)
}
