import type { Context, Flag } from '@/records/common'
import type { PostingStatus } from '@/records/member'
import type { SupportedUser } from '@/records/support'
import type { RatingReason, Thumb, TrustLevel, UserSettings } from '@/records/user'
import { hasModeratorRole } from '@/utils/hasModeratorRole'
import { BaseAPI, type LogError } from './BaseAPI'
import { optionalListOf, payloadOf } from './payload'

export interface UserQuery {
  id: number
  /** Asks for what a profile shows, too. */
  info?: boolean
}

/** By address, id or name. */
export interface UserSearch {
  search: string
  emailhistory?: boolean
}

/** Changes to somebody's account, or with `groupid` to their place in that group. */
export interface UserChanges {
  id: number
  groupid?: number
  trustlevel?: TrustLevel | null
  settings?: UserSettings
  relevantallowed?: Flag
  newslettersallowed?: Flag
  password?: string
  newsfeedmodstatus?: SupportedUser['newsfeedmodstatus']
  ourPostingStatus?: PostingStatus | 'UNMODERATED'
  emailfrequency?: number
}

export interface NewRating {
  id: number
  /** Null takes one's rating back. */
  rating: Thumb | null
  reason?: RatingReason
  text?: string
}

/** Two accounts of one person, named by address or by id. The second stays. */
export type AccountPair = { reason: string } & (
  { email1: string; email2: string } | { id1: number; id2: number }
)

export class UserAPI extends BaseAPI {
  /** Resolves to nothing for an id that names nobody. */
  async fetch(query: UserQuery) {
    const { user, logcontext } = await this.$get<{ user?: SupportedUser; logcontext?: Context }>(
      '/user',
      query,
    )
    const me = this.session.user()
    // A visitor's answer lacks all that volunteers see, which would seem to have been removed.
    if (me && user && query.info && !user.memberof && hasModeratorRole(me)) await this.$checkSession(me.id)
    return user && { ...user, logcontext }
  }

  async search(query: UserSearch) {
    return optionalListOf<SupportedUser>(await this.$get('/user', query), 'users')
  }

  /** Whether somebody else has an account with this address. */
  async isInUse(email: string) {
    return !!payloadOf<Flag>(await this.$get('/user', { email }), 'inuse')
  }

  /** A known address is refused with its reason, which the dialog shows. */
  signUp(person: { firstname: string; lastname: string; email: string; password: string }) {
    return this.$putOnce<{ id: number }>('/user', person, false)
  }

  add(email: string, logError?: LogError) {
    return this.$putOnce<{ id?: number; password?: string }>('/user', { email }, logError)
  }

  async save(changes: UserChanges) {
    await this.$patch('/user', changes)
  }

  async rate({ id, ...rating }: NewRating) {
    await this.$post('/user', { ratee: id, ...rating, action: 'Rate' })
  }

  async ratingReviewed(ratingid: number) {
    await this.$post('/user', { ratingid, action: 'RatingReviewed' })
  }

  async unbounce(id: number) {
    await this.$post('/user', { id, action: 'Unbounce' })
  }

  async addEmail(id: number, email: string, primary: boolean) {
    await this.$post('/user', { id, action: 'AddEmail', email, primary })
  }

  async removeEmail(id: number, email: string) {
    await this.$post('/user', { id, action: 'RemoveEmail', email })
  }

  async merge(accounts: AccountPair) {
    await this.$post('/user', { ...accounts, action: 'Merge' })
  }

  async purge(id: number) {
    await this.$del('/user', { id })
  }

  /** Records a click in a re-engagement mail. */
  async engaged(engageid: string) {
    await this.$postDirect('/user', { engageid })
  }
}
