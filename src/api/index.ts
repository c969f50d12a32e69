/*
 * Builds the whole set of server clients around one HTTP instance and one session, and passes the
 * set to components through Vue's injection. `createApi` makes the set, `provideApi` attaches it
 * to the app under a private key, and `useApi` looks it up again. The set has to be provided
 * before a component asks for it. The session is handed over as functions that are called when
 * needed, so the same clients serve on after somebody signs in or out.
 */
import { inject, type App, type InjectionKey } from 'vue'
import type { BaseAPI } from './BaseAPI'
import { ActivityAPI } from './ActivityAPI'
import { AddressAPI } from './AddressAPI'
import { AdminsAPI } from './AdminsAPI'
import { AlertAPI } from './AlertAPI'
import { AuthorityAPI } from './AuthorityAPI'
import { BanditAPI } from './BanditAPI'
import { ChatAPI } from './ChatAPI'
import { CommentAPI } from './CommentAPI'
import { ConfigAPI } from './ConfigAPI'
import { DashboardAPI } from './DashboardAPI'
import { DomainAPI } from './DomainAPI'
import { DonationsAPI } from './DonationsAPI'
import { ExportAPI } from './ExportAPI'
import { GiftAidAPI } from './GiftAidAPI'
import { GroupAPI } from './GroupAPI'
import { CommunityEventAPI, VolunteeringAPI } from './HappeningAPI'
import { createHttp, type ApiSession } from './http'
import { ImageAPI } from './ImageAPI'
import { InvitationAPI } from './InvitationAPI'
import { IsochroneAPI } from './IsochroneAPI'
import { JobAPI } from './JobAPI'
import { LocationAPI } from './LocationAPI'
import { LogoAPI } from './LogoAPI'
import { LogsAPI } from './LogsAPI'
import { MembershipsAPI } from './MembershipsAPI'
import { MergeAPI } from './MergeAPI'
import { MessageAPI } from './MessageAPI'
import { MicroVolunteeringAPI } from './MicroVolunteeringAPI'
import { ModConfigsAPI } from './ModConfigsAPI'
import { NewsAPI } from './NewsAPI'
import { NoticeboardAPI } from './NoticeboardAPI'
import { NotificationAPI } from './NotificationAPI'
import { SessionAPI } from './SessionAPI'
import { ShortlinksAPI } from './ShortlinksAPI'
import { SocialActionsAPI } from './SocialActionsAPI'
import { SpammersAPI } from './SpammersAPI'
import { StatusAPI } from './StatusAPI'
import { StoriesAPI } from './StoriesAPI'
import { TeamAPI } from './TeamAPI'
import { TrystAPI } from './TrystAPI'
import { UserAPI } from './UserAPI'
import { UserSearchAPI } from './UserSearchAPI'
import { VisualiseAPI } from './VisualiseAPI'

/** One client for each resource of the server. */
export function createApi(session: ApiSession) {
  // Shared by all clients, so that each request passes the same interceptors: they add the
  // session's header, and they notice a lost sign-in or maintenance in the answer.
  const http = createHttp(session)
  // Infers the class of each client from the constructor it is given, so that `api.chat` has the
  // methods of `ChatAPI` and not just those of `BaseAPI`. A client's constructor must therefore
  // manage with the parameters of `BaseAPI`.
  const client = <Client extends BaseAPI>(
    API: new (...parts: ConstructorParameters<typeof BaseAPI>) => Client,
  ) => new API(http, session)

  // Callers reach a client by these keys. A key need not match the path on the server: `domain`
  // asks `/domains`, and `location` asks `/locations`.
  return {
    activity: client(ActivityAPI),
    address: client(AddressAPI),
    admins: client(AdminsAPI),
    alert: client(AlertAPI),
    authority: client(AuthorityAPI),
    bandit: client(BanditAPI),
    chat: client(ChatAPI),
    comment: client(CommentAPI),
    communityevent: client(CommunityEventAPI),
    config: client(ConfigAPI),
    dashboard: client(DashboardAPI),
    domain: client(DomainAPI),
    donations: client(DonationsAPI),
    export: client(ExportAPI),
    giftaid: client(GiftAidAPI),
    group: client(GroupAPI),
    image: client(ImageAPI),
    invitation: client(InvitationAPI),
    isochrone: client(IsochroneAPI),
    job: client(JobAPI),
    location: client(LocationAPI),
    logo: client(LogoAPI),
    logs: client(LogsAPI),
    memberships: client(MembershipsAPI),
    merge: client(MergeAPI),
    message: client(MessageAPI),
    microvolunteering: client(MicroVolunteeringAPI),
    modconfigs: client(ModConfigsAPI),
    news: client(NewsAPI),
    noticeboard: client(NoticeboardAPI),
    notification: client(NotificationAPI),
    session: client(SessionAPI),
    shortlinks: client(ShortlinksAPI),
    socialactions: client(SocialActionsAPI),
    spammers: client(SpammersAPI),
    status: client(StatusAPI),
    stories: client(StoriesAPI),
    team: client(TeamAPI),
    tryst: client(TrystAPI),
    user: client(UserAPI),
    usersearch: client(UserSearchAPI),
    visualise: client(VisualiseAPI),
    volunteering: client(VolunteeringAPI),
  }
}

/**
 * Follows from the object above, so a client added there is known to callers of `useApi` without a
 * second declaration.
 */
export type Api = ReturnType<typeof createApi>

/**
 * The symbol is not exported, so other modules have to go through the two functions below. Its
 * type tells `inject` what it returns.
 */
const key: InjectionKey<Api> = Symbol('api')

export const provideApi = (app: App, api: Api) => app.provide(key, api)

/** The server clients, for the few screens that need one without a store between. */
export function useApi(): Api {
  // Works where Vue allows injection, such as in a component's `setup`, but not in a callback that
  // runs later.
  const api = inject(key)
  // Fails here with a clear message, rather than at the first use of a client that is `undefined`.
  if (!api) throw new Error('No server clients are provided here')
  return api
}
