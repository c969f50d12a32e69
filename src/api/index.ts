import { inject, type App, type InjectionKey } from 'vue'
import type { BaseAPI } from './BaseAPI'
import { AdminsAPI } from './AdminsAPI'
import { AlertAPI } from './AlertAPI'
import { AuthorityAPI } from './AuthorityAPI'
import { CommentAPI } from './CommentAPI'
import { DashboardAPI } from './DashboardAPI'
import { DomainAPI } from './DomainAPI'
import { GroupAPI } from './GroupAPI'
import { createHttp, type ApiSession } from './http'
import { ImageAPI } from './ImageAPI'
import { LocationAPI } from './LocationAPI'
import { LogoAPI } from './LogoAPI'
import { LogsAPI } from './LogsAPI'
import { MembershipsAPI } from './MembershipsAPI'
import { MessageAPI } from './MessageAPI'
import { ModConfigsAPI } from './ModConfigsAPI'
import { SessionAPI } from './SessionAPI'
import { SpammersAPI } from './SpammersAPI'
import { StatusAPI } from './StatusAPI'
import { UserAPI } from './UserAPI'

/** One client for each resource of the server. */
export function createApi(session: ApiSession) {
  const http = createHttp(session)
  const client = <Client extends BaseAPI>(
    API: new (...parts: ConstructorParameters<typeof BaseAPI>) => Client,
  ) => new API(http, session)

  return {
    admins: client(AdminsAPI),
    alert: client(AlertAPI),
    authority: client(AuthorityAPI),
    comment: client(CommentAPI),
    dashboard: client(DashboardAPI),
    domain: client(DomainAPI),
    group: client(GroupAPI),
    image: client(ImageAPI),
    location: client(LocationAPI),
    logo: client(LogoAPI),
    logs: client(LogsAPI),
    memberships: client(MembershipsAPI),
    message: client(MessageAPI),
    modconfigs: client(ModConfigsAPI),
    session: client(SessionAPI),
    spammers: client(SpammersAPI),
    status: client(StatusAPI),
    user: client(UserAPI),
  }
}

export type Api = ReturnType<typeof createApi>

const key: InjectionKey<Api> = Symbol('api')

export const provideApi = (app: App, api: Api) => app.provide(key, api)

/** The server clients, for the few screens that need one without a store between. */
export function useApi(): Api {
  const api = inject(key)
  if (!api) throw new Error('No server clients are provided here')
  return api
}
