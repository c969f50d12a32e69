import { dequal } from 'dequal/lite'
import { promiseTimeout } from '@vueuse/core'
import { defineStore } from 'pinia'
import { toRaw } from 'vue'
import { APIError, isSignInNeeded, LoginError, SignUpError } from '@/api/errors'
import { payloadOf } from '@/api/payload'
import type { Credentials, ForumCounts, SessionParts } from '@/api/SessionAPI'
import { clearCookies, deleteSavedFiles } from '@/phone'
import type { Answer } from '@/records/common'
import type { MyGroup } from '@/records/group'
import type { Me, UserComponent } from '@/records/user'
import type { Work } from '@/records/work'
import { logFailure } from '@/utils/logFailure'
import { resetStores } from '.'
import { withFetched } from './helpers/ownRecord'
import { SaveQueue } from './helpers/SaveQueue'
import { unlessMade } from './helpers/unlessMade'
import { useMiscStore } from './misc'

export type LoginType = 'Trovana' | 'Facebook' | 'Google' | 'Yahoo'

interface AuthState {
  user: Me | null
  /** Whose sign-in the server has ended. Their drafts are kept until somebody else signs in. */
  expiredId: number | null
  /** When that was noticed, in milliseconds since 1970. What was written since is a visitor's. */
  expiredAt: number | null
  /** Their record, for the page that was open at the time. It is not saved on the device. */
  expiredUser: Me | null
  /** The page on show is for people who are signed in. It stays mounted, but hidden, when a sign-in expires. */
  needsLogin: boolean
  /** Something on the page needs a sign-in: the login dialog stays open for as long as the page. */
  forceLogin: boolean
  /** The address with which a visitor has posted or replied, and which has an account. */
  knownEmail: string | null
  /** The login dialog is open, but can be closed. */
  loginOffered: boolean
  groups: MyGroup[]
  /** When they were last read, in milliseconds since 1970. */
  groupsReadAt: number
  /** Somebody has signed in on this device before. */
  loggedInEver: boolean
  /** The accounts used on this device: the server looks there for people with two. */
  userlist: number[]
  work: Work
  /** The communities that one moderates, as they came with the counts. Not every server sends them. */
  countedGroups: number[] | null
  /** What waits in each community has changed since they were read, and the server sends it only with them. */
  hasOldGroupWork: boolean
  discourse: ForumCounts
  loginType: LoginType | null
  /** The session's id, for phones without cookies. */
  session: string | null
}

export const EMAIL_SENT = 10

/** The API client lets every answer of the session endpoint through, refusals included. */
export const refusalOf = (method: string, answer: Answer) =>
  new APIError({ path: '/session', method }, { status: 200, data: answer }, answer.status)

// A server that doesn't answer must not keep anybody signed in here.
const LOGOUT_TIMEOUT_MS = 5000

/** Keeps the changes of one's own record in order. */
export const ownChanges = new SaveQueue()

/** An outside sign-in leaves cookies that would let the next person in as the last one. */
const forgetProvider = () => clearCookies().catch(logFailure('Cookies stay'))

export const useAuthStore = defineStore('auth', {
  state: (): AuthState => ({
    user: null,
    expiredId: null,
    expiredAt: null,
    expiredUser: null,
    needsLogin: false,
    forceLogin: false,
    knownEmail: null,
    loginOffered: false,
    groups: [],
    groupsReadAt: 0,
    loggedInEver: false,
    userlist: [],
    work: {},
    countedGroups: null,
    hasOldGroupWork: false,
    discourse: {},
    loginType: null,
    session: null,
  }),

  saved: (state) => {
    const { user, groups, work, discourse, session } = state
    const { expiredId, expiredAt, userlist, loggedInEver, loginType } = state
    const device = { expiredId, expiredAt, userlist, loggedInEver, loginType }
    if (!user) return device
    // The groups with their outlines are large, so they are saved once: the record only says that it has them.
    const me = user.groups ? { ...user, groups: [] } : user
    return { ...device, user: me, groups, work, discourse, session }
  },

  getters: {
    /** Whose drafts and records the stores hold; nobody's for a visitor. */
    ownerId: (state) => state.user?.id ?? state.expiredId ?? undefined,

    member: (state) => (groupid: number) => state.groups.find((group) => group.id === groupid)?.role,
  },

  actions: {
    async fetchUser({ components }: { components: UserComponent[] }): Promise<void> {
      this.keepParts(await ownChanges.fetch(() => this.$api.session.fetch({ components })))
    },

    async login(credentials: Credentials) {
      const answer = await this.$api.session.login(credentials)
      if (answer.ret !== 0) throw new LoginError(answer.ret, answer.status)
      this.setUser({ ...payloadOf<Me>(answer, 'user'), persistent: answer.persistent })
      this.session = answer.session ?? null
    },

    async signup(person: { firstname: string; lastname: string; email: string; password: string }) {
      try {
        await this.$api.user.signUp(person)
      } catch (error) {
        const refusal = error instanceof APIError && error.response.data
        if (refusal && refusal.ret) throw new SignUpError(refusal.ret, refusal.status ?? '')
        throw error
      }
      await this.login({ email: person.email, password: person.password })
    },

    async logout() {
      void forgetProvider()
      try {
        await Promise.race([this.$api.session.logout(), promiseTimeout(LOGOUT_TIMEOUT_MS)])
      } finally {
        // Without a network the session lives on at the server, but not on this device.
        this.setUser(null)
      }
    },

    /** A visitor who signs in, and somebody who signs in again, go on with what is there. */
    setUser(user: Me | null) {
      if (this.ownerId && user?.id !== this.ownerId) {
        resetStores(this.expiredAt)
        useMiscStore().forgetPerson()
        deleteSavedFiles().catch(logFailure('No saved files deleted'))
        this.expiredUser = null
        this.session = null
        this.groups = []
        this.groupsReadAt = 0
        this.work = {}
        this.discourse = {}
      }
      this.user = user && { ...this.expiredUser, ...user }
      this.expiredId = null
      this.expiredAt = null
      this.expiredUser = null
      if (user) {
        this.loggedInEver = true
        if (!this.userlist.includes(user.id)) this.userlist.push(user.id)
      }
    },

    /** Goes on with the session of another tab, where the same person has signed in or the server has renewed it. */
    takeOver({ user, session }: { user?: Partial<Me>; session?: string | null }) {
      const me = { ...(this.user ?? this.expiredUser), ...user }
      if (!me.id) return
      this.setUser(me as Me)
      this.session = session ?? this.session
    },

    /** The server no longer knows the session. Unlike a sign-out, this wipes nothing. */
    expire() {
      if (!this.user) return
      const { persistent, ...user } = this.user
      this.expiredId = user.id
      this.expiredAt = Date.now()
      this.expiredUser = user
      this.user = null
      this.session = null
    },

    dropExpiredUser() {
      this.expiredUser = null
    },

    keepParts(answer: SessionParts) {
      if (!this.user) return
      this.user = withFetched(this.user, answer)
      const { groups, work, groupwork } = answer
      if (groupwork) for (const group of this.groups) group.work = groupwork[group.id]
      else if (work && !dequal(work, this.work)) this.hasOldGroupWork = true
      if (work) {
        this.work = work
        this.countedGroups = groupwork ? Object.keys(groupwork).map(Number) : null
      }
      if (groups) {
        this.groups = groups.map((group) => this.sameGroup(group))
        this.groupsReadAt = Date.now()
        this.hasOldGroupWork = false
      }
      if (answer.discourse) this.discourse = answer.discourse
    },

    /** A group of which only the counts have changed stays the same object: nothing else of it is drawn anew. */
    sameGroup(group: MyGroup): MyGroup {
      const known = this.groups.find(({ id }) => id === group.id)
      if (!known || !dequal({ ...toRaw(known), work: group.work }, group)) return group
      known.work = group.work
      return known
    },

    /** The server compares the accounts used on one device, to find people who have two. */
    async addRelatedUser({ id }: { id: number }) {
      if (!this.userlist.includes(id)) this.userlist.push(id)
      await this.$api.session.related(this.userlist)
    },

    clearRelated() {
      this.userlist = []
    },

    setForceLogin(forceLogin: boolean, knownEmail: string | null = null) {
      this.forceLogin = forceLogin
      this.knownEmail = knownEmail
    },

    setNeedsLogin(needsLogin: boolean) {
      this.needsLogin = needsLogin
    },

    /** Opens the login dialog, but lets the visitor close it. */
    offerLogin() {
      this.loginOffered = true
    },

    /** Closes it, unless the page on show needs a sign-in. */
    closeLogin() {
      this.loginOffered = false
      this.setForceLogin(false)
    },

    setLoggedInEver(loggedInEver: boolean) {
      this.loggedInEver = loggedInEver
    },

    setLoginType(loginType: LoginType) {
      this.loginType = loginType
    },

    /** Reads parts of one's record again. Answers that are on their way may be older than the last change. */
    reread(...components: UserComponent[]) {
      ownChanges.noteChange()
      return this.fetchUser({ components })
    },

    /** Removes one's account for good; resolves to whether the server refused. */
    async forget(): Promise<boolean> {
      let isRefused = false
      const request = this.$api.session.forget().then((answer) => {
        const refusal = refusalOf('POST', answer)
        if (isSignInNeeded(refusal)) throw refusal
        isRefused = answer.ret !== 0
      })
      await unlessMade(request, async () => {
        await this.reread('me').catch(logFailure('Account not read again'))
        // The server has ended the session of an account that is gone.
        return !this.user
      })
      if (isRefused) return true
      void forgetProvider()
      this.setUser(null)
      return false
    },

    /** Asks for a mail with a link that removes the account; resolves to whether it was sent. */
    async unsubscribe({ email }: { email: string }): Promise<boolean> {
      return (await this.$api.session.unsubscribe(email)).ret === 0
    },

    /** Asks for a mail with a link that signs in without a password. */
    async lostPassword({ email }: { email: string }) {
      const answer = await this.$api.session.lostPassword(email)
      if (answer.ret !== 0) throw refusalOf('POST', answer)
    },
  },
})
