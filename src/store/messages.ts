import { defineStore } from 'pinia'
import type {
  MessageChanges,
  MessageListQuery,
  MessageQuery,
  MessageSearchQuery,
  MessageUpdate,
} from '@/api/MessageAPI'
import type { Page, StandardReply } from '@/records/common'
import type { ModeratedUser } from '@/records/member'
import type { Message, Outcome } from '@/records/message'
import { newest } from './newest'
import { arrivalOf, posterOf } from '@/utils/posts'
import { StaleIds, keep, pageOf, refreshAfterChange, type Cache } from './cache'

interface MessagesState {
  list: Cache<Message>
  /** How many fetches of each post are under way. */
  fetching: Record<number, number>
}

/** A moderator's action on one community's entry of a post, with the mail that goes with it. */
type Verdict = { id: number; groupid: number } & StandardReply

// Lists of summaries ask for every post that scrolls into view.
const FRESH = 10 * 60 * 1000

const staleIds = new StaleIds()

/** A summary names its poster by id alone. It must not wipe what is known from the whole record. */
function withoutLoss(held: Message | undefined, message: Message): Message {
  const isSummary = typeof message.fromuser === 'number'
  if (!isSummary || !held?.fromuser || typeof held.fromuser === 'number') return message
  return { ...held, ...message, fromuser: held.fromuser }
}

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
    get:
      (state) =>
      (id: number | string | undefined): Message | undefined =>
        state.list[Number(id)],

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
      const began = staleIds.now()
      this.fetching[id] = (this.fetching[id] ?? 0) + 1
      try {
        const message = await this.$api.message.fetch(query)
        this.keepPresent([query.summary ? { ...message, matchedon: query.matchedon } : message], began)
      } finally {
        if (!--this.fetching[id]) delete this.fetching[id]
      }
    },

    async fetchMessages(query: MessageListQuery | MessageSearchQuery): Promise<Page<Message>> {
      const began = staleIds.now()
      const { messages, context } = await this.$api.message.fetchMessages(query)
      const page = pageOf(messages, context, query.context)
      return { ...page, records: this.keepPresent(page.records, began) }
    },

    /** Resolves to those of the posts that are held by then. */
    keepPresent(messages: Message[], began: number): Message[] {
      const present = staleIds.present(messages, began)
      keep(
        this.list,
        present.map((message) => withoutLoss(this.list[message.id], message)),
      )
      return messages.flatMap(({ id }) => this.list[id] ?? [])
    },

    removeFromCache({ id }: { id: number }) {
      staleIds.add(id)
      delete this.list[id]
    },

    async view({ id }: { id: number }) {
      await this.$api.message.view(id)
    },

    async intend({ id, outcome }: { id: number; outcome: Outcome['outcome'] | 'Repost' }) {
      await this.$api.message.intend(id, outcome)
    },

    async update(change: MessageUpdate) {
      await this.$api.message.update(change)
      await this.showChanged(change.id)
    },

    async patch(changes: { id: number } & MessageChanges) {
      await this.$api.message.save(changes)
      // A removed photo must be gone even if the refresh fails.
      const held = this.list[changes.id]
      const kept = changes.attachments
      if (held && kept) held.attachments = held.attachments?.filter(({ id }) => kept.includes(id))
      await this.showChanged(changes.id)
    },

    async addBy({ id, userid, count }: { id: number; userid: number | null; count: number }) {
      await this.$api.message.addBy(id, userid, count)
      await this.showChanged(id)
    },

    async removeBy({ id, userid }: { id: number; userid: number | null }) {
      await this.$api.message.removeBy(id, userid)
      await this.showChanged(id)
    },

    // A queue fetches nothing while its count falls, so a card goes because its post leaves the cache.
    async approve({ id, groupid, ...reply }: Verdict) {
      await this.$api.message.approve(id, groupid, reply)
      this.removeFromCache({ id })
    },

    async reject({ id, groupid, ...reply }: Verdict) {
      await this.$api.message.reject(id, groupid, reply)
      this.removeFromCache({ id })
    },

    async delete({ id, groupid, ...reply }: Verdict) {
      await this.$api.message.delete(id, groupid, reply)
      this.removeFromCache({ id })
    },

    async spam({ id, groupid }: { id: number; groupid: number }) {
      await this.$api.message.spam(id, groupid)
      this.removeFromCache({ id })
    },

    async approveedits({ id }: { id: number }) {
      await this.$api.message.approveEdits(id)
      this.removeFromCache({ id })
    },

    async revertedits({ id }: { id: number }) {
      await this.$api.message.revertEdits(id)
      this.removeFromCache({ id })
    },

    async reply({ id, groupid, ...reply }: Verdict) {
      await this.$api.message.reply(id, groupid, reply)
    },

    async hold({ id }: { id: number }) {
      await this.$api.message.hold(id)
      await this.showChanged(id)
    },

    async release({ id }: { id: number }) {
      await this.$api.message.release(id)
      await this.showChanged(id)
    },

    move({ id, groupid }: { id: number; groupid: number }) {
      return this.update({ action: 'Move', id, groupid })
    },

    backToPending({ id }: { id: number }) {
      return this.update({ action: 'BackToPending', id })
    },

    promise({ id, userid }: { id: number; userid: number }) {
      return this.update({ action: 'Promise', id, userid })
    },

    renege({ id, userid }: { id: number; userid: number }) {
      return this.update({ action: 'Renege', id, userid })
    },

    /** Shows what has changed about somebody on all their posts. */
    updatePoster(user: ModeratedUser) {
      for (const message of Object.values(this.list)) {
        const poster = posterOf(message)
        if (poster?.id === user.id) message.fromuser = { ...poster, ...user }
      }
    },

    showChanged(id: number) {
      // Answers that are on their way show the post as it was.
      staleIds.add(id)
      return refreshAfterChange(this.refresh(id))
    },

    /** Shows a post as the server now has it, with all that a moderator's card needs. */
    refresh(id: number) {
      return this.fetch({ id, messagehistory: true })
    },
  },
})
