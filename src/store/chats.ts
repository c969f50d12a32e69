import { defineStore } from 'pinia'
import { toRaw } from 'vue'
import type { ChatListQuery, ChatPartner } from '@/api/ChatAPI'
import { isRefusal } from '@/api/errors'
import type { ChatRoom, ChatType } from '@/records/chat'
import { timeOf } from '@/utils/compareTimes'
import { logFailure } from '@/utils/logFailure'
import { idOf } from '@/utils/parties'
import { useAuthStore } from './auth'
import { beginRequest, change, drop, isNewer, keep, type Cache } from './helpers/cache'
import { LatestRequest } from './helpers/LatestRequest'
import { newest } from './helpers/newest'
import { poll } from './helpers/poll'
import { sendChange } from './helpers/sendChange'
import { sendReport } from './helpers/sendReport'
import { unlessMade } from './helpers/unlessMade'
import { useMiscStore } from './misc'
import { usePopupChatsStore } from './popupchats'

interface ChatsState {
  list: Cache<ChatRoom>
  /** The chat that is open on the chats page. */
  currentChat: number | null
  unseenCount: number
  /** How many unread messages are in none of the chats that were listed last. */
  unlistedCount: number
  /** The list holds chats that the usual listing may leave out: search results, or older chats. */
  isExtended: boolean
  /** The ids that the last search found. */
  found: number[]
}

/** A day before the first chat. Unless a listing names a day, the server leaves old chats out. */
export const FIRST_DAY = '11 September 2009'

const PAUSE = 30_000
/** A day begins at another time elsewhere, by up to so much. */
const TIME_ZONES_MS = 12 * 60 * 60 * 1000
const RETAIN_COUNT = 100

const lists = new LatestRequest()
const refreshes = new LatestRequest()
const latest = new LatestRequest()
const counts = new LatestRequest()

/** The chats that belong to the console, or to the members' side of the app. */
export const chatTypes = (): ChatType[] =>
  useMiscStore().get('tendrix') ? ['User2Mod', 'Mod2Mod'] : ['User2User', 'User2Mod']

const byDate = (list: Cache<ChatRoom>) =>
  Object.values(list)
    .map((chat) => ({ chat, id: chat.id, time: timeOf(chat.lastdate) }))
    .sort((a, b) => b.time - a.time || b.id - a.id)
    .map(({ chat }) => chat)

/** A day as the server reads it in a listing's `age`, such as "5 March 2024". */
const dayOf = (time: number) =>
  new Date(time).toLocaleDateString('en-GB', {
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    timeZone: 'UTC',
  })

/** Whether one is in a chat, also as one of a group's volunteers. Moderators read others as well. */
function isMine({ user1, user2, group }: ChatRoom): boolean {
  const { user, member } = useAuthStore()
  if ([user1, user2].some((one) => idOf(one) === user?.id)) return true
  return !!group && ['Moderator', 'Owner'].includes(member(group.id) ?? '')
}

/** The chats that are there again at the next start. Those of others are not left on the device. */
export const savedChats = (list: Cache<ChatRoom>): Cache<ChatRoom> =>
  newest(
    Object.fromEntries(
      byDate(list)
        .filter(isMine)
        .slice(0, RETAIN_COUNT)
        .map((chat) => [chat.id, chat]),
    ),
  )

export const useChatsStore = defineStore('chats', {
  state: (): ChatsState => ({
    list: {},
    currentChat: null,
    unseenCount: 0,
    unlistedCount: 0,
    isExtended: false,
    found: [],
  }),

  saved: ({ list }) => ({ list: savedChats(list) }),

  getters: {
    /** Finds a chat by its id, also as text. */
    get: (state) => (id: number | string | null | undefined) => state.list[Number(id)],

    /** The latest first. Those in which nobody has written come last. */
    getAll: (state) => byDate(state.list),
  },

  actions: {
    /** Lists the chats anew: all, or those that a query asks for. */
    listChats(query: ChatListQuery = {}): Promise<void> {
      const began = beginRequest()
      const request = this.$api.chat.listChats({ chattypes: chatTypes(), ...query })
      const listed = lists.run(request, (chats) => {
        this.isExtended = !!(query.search || query.age)
        this.found = query.search ? chats.map(({ id }) => id) : []
        this.keepListed(chats, began, false)
      })
      refreshes.cancel(listed)
      return listed
    },

    /** Brings the list up to date. What a search or a listing of older chats has brought stays. */
    refreshChats(): Promise<void> {
      const began = beginRequest()
      const request = this.$api.chat.listChats({ chattypes: chatTypes() })
      return refreshes.run(request, (chats) => this.keepListed(chats, began, this.isExtended))
    },

    keepListed(chats: ChatRoom[], began: number, keepsOthers: boolean) {
      if (!keepsOthers) this.dropOthers(chats, began)
      keep(this.list, chats, began)
      this.unlistedCount = this.countUnlisted()
    },

    /** Drops what a listing leaves out, but for chats on the screen and those opened since it began. */
    dropOthers(listed: ChatRoom[], began: number) {
      const ids = new Set(listed.map(({ id }) => id))
      const popups = usePopupChatsStore().list
      for (const { id } of Object.values(this.list)) {
        const isOpen = id === this.currentChat || id in popups
        if (!ids.has(id) && !isOpen && !isNewer(this.list, id, began)) delete this.list[id]
      }
    },

    /** Keeps the count of unread messages up to date from now on, and the chats in which somebody writes. */
    fetchLatestChats() {
      this.isExtended = false
      return poll(this, this.checkForNew, PAUSE)
    },

    /** Asks for the count alone, and for chats only if it has changed: a whole month of them can be thousands. */
    async checkForNew() {
      await this.fetchUnseenCount()
      if (this.countUnlisted() !== this.unlistedCount) await this.listLatest()
    },

    countUnlisted(): number {
      return this.unseenCount - this.unreadHere().reduce((sum, { unseen = 0 }) => sum + unseen, 0)
    },

    unreadHere(): ChatRoom[] {
      const types = chatTypes()
      return Object.values(toRaw(this.list)).filter(
        ({ chattype, unseen }) => unseen && types.includes(chattype),
      )
    },

    /**
     * Lists the chats since the last message that is known here. If some were read elsewhere, it lists them since the first
     * unread one.
     */
    async listLatest() {
      const began = beginRequest()
      // Before the first count, more is unread in the list than was counted.
      const wereRead = this.countUnlisted() < Math.max(this.unlistedCount, 0)
      const timesOf = (chats: ChatRoom[]) => chats.map(({ lastdate }) => timeOf(lastdate))
      const newest = Math.max(...timesOf(Object.values(toRaw(this.list))), 0)
      const since = wereRead ? Math.min(...timesOf(this.unreadHere()), newest) : newest
      const age = dayOf((since || Date.now()) - TIME_ZONES_MS)
      const request = this.$api.chat.listChats({ chattypes: chatTypes(), age })
      await latest.run(request, (chats) => this.keepListed(chats, began, true))
    },

    async fetchUnseenCount() {
      await counts.run(this.$api.chat.unseenCount(chatTypes()), (count) => {
        this.unseenCount = count
      })
    },

    /** A chat that belongs to others isn't kept; `get` then finds nothing. */
    async fetch({ id }: { id: number }) {
      const began = beginRequest()
      try {
        keep(this.list, [await this.$api.chat.fetchChat(id)], began)
      } catch (error) {
        if (!isRefusal(error)) throw error
        this.drop(id)
      }
    },

    async markSeen({ id }: { id: number }) {
      await this.sendSeen({ id })
      // The last count may have been older than the messages that were read.
      this.fetchUnseenCount().catch(logFailure('Unread messages not counted'))
    },

    /** Marks a chat as read without asking for the count, for whoever marks many. */
    async sendSeen({ id }: { id: number }) {
      const apply = () => this.noteRead(id)
      await sendChange(this.$api.chat.markSeen(id), { apply, reread: () => this.reread(id), showsAll: true })
    },

    noteRead(id: number) {
      counts.cancel()
      const chat = this.get(id)
      if (!chat) return
      const counted = chatTypes().includes(chat.chattype) ? (chat.unseen ?? 0) : 0
      this.unseenCount = Math.max(0, this.unseenCount - counted)
      change(this.list, id, { unseen: 0 })
    },

    /** Marks the messages after `msgid` as unread. */
    async markUnseen({ chatid, msgid }: { chatid: number; msgid?: number | null }) {
      await sendChange(this.$api.chat.markSeen(chatid, msgid, true), { reread: () => this.reread(chatid) })
    },

    /** Shows a chat as it now is, and how much is unread. */
    reread(id: number) {
      return Promise.all([this.fetch({ id }), this.fetchUnseenCount()])
    },

    openChatToUser({ userid, chattype }: { userid: number; chattype?: ChatType | null }) {
      return this.openChat({ userid, chattype: chattype ?? 'User2User' })
    },

    /** Opens one's own chat with a group's volunteers or, as one of them, that of a member. */
    openChatToMods({ groupid, userid }: { groupid: number; userid?: number | null }) {
      return this.openChat({ groupid, chattype: 'User2Mod', ...(userid && { userid }) })
    },

    async openChat(partner: ChatPartner): Promise<number> {
      const id = await this.$api.chat.openChat(partner)
      // The chat is open even if this fails, and the screen that shows it fetches it again.
      await this.fetch({ id }).catch(logFailure('Chat not shown yet'))
      return id
    },

    hide({ id }: { id: number }) {
      return this.leave(id, this.$api.chat.hideChat(id))
    },

    block({ id }: { id: number }) {
      return this.leave(id, this.$api.chat.blockChat(id))
    },

    /** Sends a change after which a chat is no longer listed. It can still be read. */
    async leave(id: number, request: Promise<unknown>) {
      const reread = async () => {
        const chats = await this.$api.chat.listChats({
          chattypes: chatTypes(),
          summary: true,
          age: FIRST_DAY,
        })
        if (!chats.some((chat) => chat.id === id)) this.drop(id)
      }
      const apply = () => this.drop(id)
      const leaving = sendChange(request, { apply, reread, showsAll: true })
      await unlessMade(leaving, () => !this.list[id])
    },

    /** Takes a chat out of the list, the unread count and the pop-ups. */
    drop(id: number) {
      this.noteRead(id)
      drop(this.list, id)
      usePopupChatsStore().hide({ id })
    },

    async referToSupport({ id }: { id: number }) {
      await sendReport(this.$api.chat.referToSupport(id))
    },

    async typing({ chatid }: { chatid: number }) {
      await this.$api.chat.typing(chatid)
    },

    setCurrentChat({ chatid }: { chatid: number | null }) {
      this.currentChat = chatid
    },
  },
})
