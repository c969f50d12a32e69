import type { Answer } from '@/records/common'
import type { MyGroup } from '@/records/group'
import type { ModConfig } from '@/records/modconfig'
import type { ExpectedChat, Me, PersistentSession, User } from '@/records/user'
import type { Work } from '@/records/work'
import { buildDate } from '@/utils/settings'
import { BaseAPI } from './BaseAPI'
import { isSignedOut } from './http'
import { payloadOf, withList } from './payload'

/** What GET /session brings, each part only when asked for. */
export interface SessionParts {
  me?: Me
  /** Comes only when the server has renewed the session. */
  persistent?: PersistentSession
  groups?: MyGroup[]
  work?: Work
  /** Comes with `work`: the same for each community that one moderates, by its id. */
  groupwork?: Record<number, Work>
  discourse?: ForumCounts
  aboutme?: Me['aboutme']
  phone?: string
  openposts?: number
  notifications?: Me['notifications']
  expectedreplies?: number
  expectedchats?: ExpectedChat[]
  configs?: ModConfig[]
}

export interface ForumCounts {
  notifications?: number
  newtopics?: number
  unreadtopics?: number
}

/** One way to sign in: by password, by a link's key, or with what an outside provider handed over. */
export interface Credentials {
  email?: string
  password?: string
  u?: string | number
  k?: string
  fblogin?: number
  fbaccesstoken?: string
  googlelogin?: boolean
  googlejwt?: string
  googleauthcode?: string
  yahoocodelogin?: string
  applelogin?: boolean
  applecredentials?: unknown
  mobile?: boolean
  appversion?: string
}

/** What somebody can change of their own record. */
export interface MyChanges extends Partial<
  Pick<User, 'settings' | 'displayname' | 'relevantallowed' | 'newslettersallowed'>
> {
  email?: string
  /** Comes with a mail, and confirms the new address. */
  key?: string
  password?: string
  phone?: string | null
  onholidaytill?: string | null
  aboutme?: string
  notifications?: Me['notifications']
}

type SignedIn = Answer & { user?: Me; persistent?: PersistentSession; session?: string }

/** This counter may come under its plural. */
function renameCounter(work?: Work & { pendingvolunteerings?: number }) {
  if (work?.pendingvolunteerings) work.pendingvolunteering = work.pendingvolunteerings
}

// A POST to /session resolves whatever its `ret`, which the caller checks.
export class SessionAPI extends BaseAPI {
  async fetch(query: { components: string[] }) {
    const answer = await this.$get<SessionParts>('/session', { ...query, webversion: buildDate })
    if (isSignedOut(answer)) return answer
    if (query.components.includes('me')) payloadOf(answer, 'me')
    const parts = query.components.includes('groups') ? withList(answer, 'groups') : answer
    const communities = [
      ...(parts.groups ?? []).map(({ work }) => work),
      ...Object.values(parts.groupwork ?? {}),
    ]
    for (const work of [parts.work, ...communities]) renameCounter(work)
    return parts
  }

  save(changes: MyChanges) {
    // A new address is sent a mail, the key in that mail works only once, and a new text makes a newsfeed post.
    return changes.email || changes.key || changes.aboutme
      ? this.$patchOnce('/session', changes)
      : this.$patch('/session', changes)
  }

  async login(credentials: Credentials): Promise<SignedIn> {
    const { email, password, u, k, fblogin, fbaccesstoken, googlelogin, googlejwt } = credentials
    const { googleauthcode, yahoocodelogin, applelogin, applecredentials, mobile, appversion } = credentials
    const request = yahoocodelogin
      ? this.$postDirect('/session', { yahoocodelogin })
      : this.$post('/session', {
          email,
          password,
          u,
          k,
          fblogin,
          fbaccesstoken,
          googlelogin,
          googlejwt,
          googleauthcode,
          applelogin,
          applecredentials,
          mobile,
          appversion,
        })
    return this.$harmless(request)
  }

  logout() {
    return this.$del('/session')
  }

  forget() {
    return this.$postOnce('/session', { action: 'Forget' })
  }

  related(userlist: number[]) {
    return this.$post('/session', { action: 'Related', userlist })
  }

  lostPassword(email: string) {
    return this.$postOnce('/session', { action: 'LostPassword', email })
  }

  unsubscribe(email: string) {
    return this.$postOnce('/session', { action: 'Unsubscribe', email })
  }
}
