import { dequal } from 'dequal/lite'
import type { Api } from '@/api'
import { isNetworkError, isRefusal } from '@/api/errors'
import type { MessageChanges } from '@/api/MessageAPI'
import type { Message } from '@/records/message'
import { logFailure } from '@/utils/logFailure'

/**
 * What went out with a try to post, and what is known of it:
 * - `unknown`: it may be out. No answer came, and this person can't see whether the address's owner has the post.
 * - `waiting`: it isn't out, and the next try changes it to what the form says by then.
 * - `absent`: it isn't out, and perhaps this person can't change it.
 * - `posted`: it is out. A repost still needs its new text.
 *
 * After a refusal, the draft has no attempt any more.
 */
export interface Attempt {
  /** The draft that the server makes of a new post, or the old post of a repost. */
  id: number
  email: string
  byMember: boolean
  fields: MessageChanges
  /** When the old post of a repost had come to its communities before. */
  arrivals?: string[]
  state: 'posted' | 'waiting' | 'absent' | 'unknown'
}

/** What the form says, and who posts it. */
export interface Content {
  /** The id of the old post; none for a new one. */
  repost?: number
  fields: MessageChanges
  email: string
  /** The server takes a member's post from the session, and a visitor's from the address. */
  isMember: boolean
}

export interface Posted {
  id: number
  /** The password of the account that was made for the poster. */
  newpassword?: string
}

/** It is outdated if the form says something else by now. */
export type Result = Posted & { outdated?: boolean }

/** An earlier try has posted what the form said then. */
export class PostedBeforeError extends Error {
  override name = 'PostedBeforeError'
}

/** Whether another try sends the same for the same person. The server then makes one post of both. */
export const isRepetition = (attempt: Attempt, { fields, email, isMember }: Content) =>
  dequal(attempt.fields, fields) && (isMember ? attempt.byMember : attempt.email === email)

const arrivalsOf = ({ groups }: Message) =>
  (groups ?? []).map(({ groupid, arrival }) => `${groupid} ${arrival}`)

async function stateOf(api: Api, { id, email, arrivals }: Attempt): Promise<Attempt['state']> {
  try {
    const post = await api.message.fetch({ id }, false)
    const isPosted = arrivals ? arrivalsOf(post).some((one) => !arrivals.includes(one)) : !post.isdraft
    return isPosted ? 'posted' : 'waiting'
  } catch (error) {
    if (!isRefusal(error)) throw error
  }
  // A visitor can't see a post that waits for approval. But posting opens an account for a new address.
  return (await api.user.isInUse(email)) ? 'unknown' : 'absent'
}

/** Posts one draft. Each try begins by finding out what became of the one before. */
export class Posting {
  constructor(
    private readonly api: Api,
    private readonly content: Content,
    private attempt: Attempt | undefined,
    private readonly keepWithDraft: (attempt?: Attempt) => void,
  ) {}

  /** Resolves to the post if an earlier try went through. */
  async settle(): Promise<Result | undefined> {
    const { attempt, content } = this
    if (!attempt) return undefined
    const state = await stateOf(this.api, attempt)
    this.keep({ ...attempt, state })
    if (state !== 'posted') return undefined
    if (!content.repost) {
      // A visitor who has signed in since sees what they posted as a visitor.
      const isSamePerson = content.isMember || attempt.email === content.email
      return { id: attempt.id, outdated: !isSamePerson || !dequal(attempt.fields, content.fields) }
    }
    // Another community has been chosen since, so it goes out once more.
    if (attempt.fields.groupid !== content.fields.groupid) return undefined
    return this.saveRepost(attempt.id)
  }

  async post(): Promise<Result> {
    const earlier = await this.settle()
    if (earlier) return earlier

    const { repost, email, fields, isMember } = this.content
    const arrivals = repost ? await this.prepareRepost(repost) : undefined
    const id = repost ?? (await this.prepareNew())
    const attempt: Attempt = { id, email, byMember: isMember, fields, arrivals, state: 'unknown' }
    this.keep(attempt)
    try {
      const { newpassword } = await this.api.message.joinAndPost(id, email)
      this.keep({ ...attempt, state: 'posted' })
      if (!repost) return { id, newpassword }
    } catch (error) {
      if (isRefusal(error)) await this.giveUp(id)
      else if (isNetworkError(error)) this.keep({ ...attempt, state: 'absent' })
      else {
        // No answer came, or the sign-in has ended.
        const posted = await this.settle().catch(logFailure('Result still unknown'))
        if (posted) return posted
      }
      throw error
    }
    return this.saveRepost(id)
  }

  /** The server's draft of a new post: that of an earlier try, if it can be made to say what the form says. */
  private async prepareNew() {
    const { attempt, content } = this
    if (attempt?.state === 'waiting') {
      await this.api.message.save({ id: attempt.id, ...content.fields })
      return attempt.id
    }
    // Posting one draft twice makes one post. A member's draft that is absent has been deleted.
    const isUsable = attempt && (!content.isMember || attempt.state === 'unknown')
    if (isUsable && isRepetition(attempt, content)) return attempt.id
    return (await this.api.message.put({ ...content.fields, email: content.email })).id
  }

  /**
   * The server may still refuse, so a post that others see gets its new content only once it is out again. One
   * that was rejected gets it now: its old text must not come back to the moderators.
   */
  private async prepareRepost(id: number) {
    const { fields } = this.content
    await this.api.message.save({ id, groupid: fields.groupid })
    const post = await this.api.message.fetch({ id })
    const isPublic = post.groups?.some(({ collection }) => collection === 'Approved')
    if (!isPublic) await this.api.message.save({ id, ...fields })
    return arrivalsOf(post)
  }

  private async saveRepost(id: number): Promise<Posted> {
    await this.api.message.save({ id, ...this.content.fields })
    return { id }
  }

  /** After a refusal, it was certainly not posted. */
  private async giveUp(id: number) {
    this.keep(undefined)
    if (this.content.repost || !this.content.isMember) return
    await this.api.message.del(id).catch(logFailure('Refused draft not deleted'))
  }

  private keep(attempt?: Attempt) {
    this.attempt = attempt
    this.keepWithDraft(attempt)
  }
}
