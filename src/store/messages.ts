import { defineStore } from 'pinia'
import { isRefusal } from '@/api/errors'
import type { MessageListQuery, MessageQuery, MessageSearchQuery, NewOutcome } from '@/api/MessageAPI'
import type { Page, StandardReply } from '@/records/common'
import type { ModeratedUser } from '@/records/member'
import type { Message } from '@/records/message'
import type { Outcome } from '@/records/post'
import { newest } from './helpers/newest'
import { arrivalOf, posterOf } from '@/utils/posts'
import { shareInFlight } from '@/utils/shareInFlight'
import { useAuthStore } from './auth'
import { beginRequest, change, drop, isNewer, keep, pageOf, type Cache } from './helpers/cache'
import {
  backInPending,
  edited,
  withOutcome,
  withPromise,
  withTaker,
  type PostEdit,
} from './helpers/changedPost'
import { findMail } from './helpers/findMail'
import { followPeople } from './helpers/people'
import { sendChange } from './helpers/sendChange'
import { sendNew } from './helpers/sendNew'
import { unlessMade } from './helpers/unlessMade'

interface MessagesState {
  list: Cache<Message>
  /** How many fetches of each post are under way. */
  fetching: Record<number, number>
}

/** A moderator's action on one community's entry of a post, with the mail that goes with it. */
type Decision = { id: number; groupid: number } & StandardReply

// Lists of summaries ask for every post that scrolls into view.
const FRESH = 10 * 60 * 1000

const MAX_AGE_MS = 13_000

/** When each post was last read with all that a moderator sees; summaries don't count. */
const readAt = new Map<number, number>()
const rereadOnce = shareInFlight((id: number) => useMessagesStore().reread(id))

/** A summary names its poster by id alone. It must not wipe what is known from the whole record. */
function withoutLoss(older: Message, newer: Message): Message {
  const isSummary = typeof newer.fromuser === 'number'
  if (!isSummary || !older.fromuser || typeof older.fromuser === 'number') return newer
  return { ...older, ...newer, fromuser: older.fromuser }
}

/** Undefined where a post was read without its promises. */
const isPromised = ({ promises }: Message, userid: number) =>
  promises?.some((promise) => promise.userid === userid)

export const useMessagesStore = defineStore('messages', {
  state: (): MessagesState => ({ list: {}, fetching: {} }),

  // The mail behind a post or a chat is long and private, and read from the server each time.
  saved: ({ list }) => ({
    list: Object.fromEntries(
      Object.entries(newest(list, arrivalOf)).map(([id, { message, ...post }]) => [id, post]),
    ),
  }),

  getters: {
    /** Finds a post by its id, also as text. */
    get: (state) => (id: number | string | undefined) => state.list[Number(id)],

    getAll: (state): Message[] => Object.values(state.list),
  },

  actions: {
    /** Fails when there is no such post any more. */
    async fetch({ force, ...query }: MessageQuery & { force?: boolean }) {
      const id = Number(query.id)
      const held = this.list[id]
      if (query.summary && !force && held && Date.now() - (held.addedToStore ?? 0) < FRESH) {
        held.matchedon = query.matchedon
        return
      }
      const began = beginRequest()
      this.fetching[id] = (this.fetching[id] ?? 0) + 1
      try {
        const message = await this.$api.message.fetch(query)
        const post = query.summary ? { ...message, matchedon: query.matchedon } : message
        this.keepPosts([post], began)
      } finally {
        if (!--this.fetching[id]) delete this.fetching[id]
      }
    },

    async fetchMessages(query: MessageListQuery | MessageSearchQuery): Promise<Page<Message>> {
      const began = beginRequest()
      const { messages, context } = await this.$api.message.fetchMessages(query)
      const page = pageOf(messages, context, query.context)
      return { ...page, records: this.keepPosts(page.records, began) }
    },

    /** Returns those of the posts that are held now. */
    keepPosts(messages: Message[], began: number): Message[] {
      for (const { id, fromuser } of messages) {
        if (typeof fromuser !== 'number' && !isNewer(this.list, id, began)) readAt.set(id, Date.now())
      }
      return keep(this.list, messages, began, withoutLoss)
    },

    removeFromCache({ id }: { id: number }) {
      drop(this.list, id)
    },

    async view({ id }: { id: number }) {
      await this.$api.message.view(id)
    },

    async intend({ id, outcome }: { id: number; outcome: Outcome['outcome'] | 'Repost' }) {
      await this.$api.message.intend(id, outcome)
    },

    async patch({ id, ...edit }: { id: number } & PostEdit) {
      // The edit may be done already, by an earlier try or by somebody else.
      if (!Object.keys(edit).length) return this.reread(id)
      const { type, item, location, attachments, ...others } = edit
      const request = this.$api.message.save({
        id,
        ...others,
        msgtype: type,
        item: item?.name,
        location: location?.name,
        attachments: attachments?.map((photo) => photo.id),
      })
      await this.send(id, request, (post) => edited(post, edit))
    },

    recordOutcome({ id, ...outcome }: { id: number } & NewOutcome) {
      const request = this.$api.message.update({ action: 'Outcome', id, ...outcome })
      const isDone = (post: Message) => !!post.outcomes?.some((one) => one.outcome === outcome.outcome)
      return this.send(id, request, (post) => withOutcome(post, outcome.outcome), isDone)
    },

    addBy({ id, ...taker }: { id: number; userid: number | null; count: number }) {
      const request = this.$api.message.addBy(id, taker.userid, taker.count)
      return this.send(id, request, (post) => withTaker(post, taker))
    },

    removeBy({ id, userid }: { id: number; userid: number | null }) {
      const request = this.$api.message.removeBy(id, userid)
      return this.send(id, request, (post) => withTaker(post, { userid, count: 0 }))
    },

    promise({ id, userid }: { id: number; userid: number }) {
      const request = this.$api.message.update({ action: 'Promise', id, userid })
      const isDone = (post: Message) => isPromised(post, userid) === true
      return this.send(id, request, (post) => withPromise(post, userid, true), isDone)
    },

    renege({ id, userid }: { id: number; userid: number }) {
      const request = this.$api.message.update({ action: 'Renege', id, userid })
      const isDone = (post: Message) => isPromised(post, userid) === false
      return this.send(id, request, (post) => withPromise(post, userid, false), isDone)
    },

    approve({ id, groupid, ...reply }: Decision) {
      return this.settle(id, this.$api.message.approve(id, groupid, reply), groupid)
    },

    reject({ id, groupid, ...reply }: Decision) {
      return this.settle(id, this.$api.message.reject(id, groupid, reply), groupid)
    },

    delete({ id, groupid, ...reply }: Decision) {
      return this.settle(id, this.$api.message.delete(id, groupid, reply), groupid)
    },

    spam({ id, groupid }: { id: number; groupid: number }) {
      return this.settle(id, this.$api.message.spam(id, groupid), groupid)
    },

    approveedits({ id }: { id: number }) {
      return this.settle(id, this.$api.message.approveEdits(id))
    },

    revertedits({ id }: { id: number }) {
      return this.settle(id, this.$api.message.revertEdits(id))
    },

    async reply({ id, groupid, ...reply }: Decision) {
      const post = this.list[id]
      const userid = post && posterOf(post)?.id
      await sendNew<unknown>({ id, groupid, ...reply }, () => this.$api.message.reply(id, groupid, reply), {
        apply: () => {},
        reread: () => this.reread(id),
        find: userid ? findMail(this.$api, { userid, groupid }, reply) : () => undefined,
        kind: `mail about post ${id}`,
      })
    },

    hold({ id }: { id: number }) {
      const { user } = useAuthStore()
      const heldby = user && { id: user.id, displayname: user.displayname }
      return this.send(id, this.$api.message.hold(id), () => ({ heldby }))
    },

    release({ id }: { id: number }) {
      return this.send(id, this.$api.message.release(id), () => ({ heldby: null }))
    },

    move({ id, groupid }: { id: number; groupid: number }) {
      return this.send(id, this.$api.message.update({ action: 'Move', id, groupid }))
    },

    /** Other communities may follow; the card's own is named by `groupid`. */
    backToPending({ id, groupid }: { id: number; groupid: number }) {
      const request = this.$api.message.update({ action: 'BackToPending', id })
      return this.send(id, request, (post) => backInPending(post, groupid))
    },

    /**
     * Sends a change. `changed` gives what it makes of the post, unless only the server knows. When it fails and the
     * post, read again, shows with `isDone` that an earlier try has done it, that counts as success.
     */
    async send(
      id: number,
      request: Promise<unknown>,
      changed?: (post: Message) => Partial<Message>,
      isDone?: (post: Message) => boolean,
    ) {
      const apply = () => this.list[id] && change(this.list, id, changed!(this.list[id]))
      const sending = sendChange(request, { apply: changed && apply, reread: () => this.reread(id) })
      await unlessMade(sending, () => !!this.list[id] && !!isDone?.(this.list[id]))
    },

    /**
     * Sends a decision, after which the post leaves, unless it waits on another community too, or is there what it was
     * here. A queue fetches nothing while its count falls.
     */
    async settle(id: number, request: Promise<unknown>, groupid?: number) {
      const apply = () => {
        const entries = this.list[id]?.groups ?? []
        const decided = entries.find((entry) => entry.groupid === groupid)?.collection
        const groups = entries.filter((entry) => entry.groupid !== groupid)
        if (decided && groups.some(({ collection }) => collection === 'Pending' || collection === decided))
          change(this.list, id, { groups, heldby: null })
        else this.removeFromCache({ id })
      }
      await sendChange(request, { apply, reread: () => this.reread(id), showsAll: true })
    },

    /** Shows what has changed about somebody on all their posts. */
    updatePoster(user: ModeratedUser) {
      for (const message of Object.values(this.list)) {
        const poster = posterOf(message)
        if (poster?.id === user.id) change(this.list, message.id, { fromuser: { ...poster, ...user } })
      }
    },

    /** Fetches a post with all that a moderator's card needs. */
    fetchWhole(id: number) {
      return this.fetch({ id, messagehistory: true })
    },

    /** Reads a post again after a change or before a decision. One that is gone leaves. */
    async reread(id: number) {
      await this.fetchWhole(id).catch((error) => {
        if (!isRefusal(error)) throw error
        this.removeFromCache({ id })
      })
    },

    /** The same if the post was last read longer ago than `age`. */
    async keepFresh(id: number, age = MAX_AGE_MS) {
      if (Date.now() - (readAt.get(id) ?? 0) > age) await rereadOnce(id)
    },
  },
})

followPeople((_, person) => person && useMessagesStore().updatePoster(person))
