import type { Answer, Context, StandardReply } from '@/records/common'
import type { Happiness } from '@/records/member'
import type { MapMessage, MatchedOn, Message } from '@/records/message'
import type { Outcome, PostCollection, PostType } from '@/records/post'
import { posterIdOf } from '@/utils/posts'
import { memberAppVersion } from '@/utils/version'
import { BaseAPI, type LogError } from './BaseAPI'
import { optionalListOf, payloadOf, recordOf, withDefaults } from './payload'
import { NO_REPLY, sendsMail } from './standardReply'

export interface MessageQuery {
  id: number | string
  summary?: boolean
  matchedon?: MatchedOn
  /** With the poster's earlier posts, for moderators. */
  messagehistory?: boolean
  /** "Chat" finds the mail behind a chat message. */
  collection?: 'Chat'
}

interface Page {
  /** Absent or null for all of one's communities, -2 for the whole network. */
  groupid?: number | null
  context?: Context | null
  limit?: number
}

export interface Bounds {
  swlat: number
  swlng: number
  nelat: number
  nelng: number
}

/** The posts of a community, of moderators' queues or of a member. */
export interface MessageListQuery extends Page {
  collection?: PostCollection | 'Edit' | 'AllUser'
  summary?: boolean
  types?: PostType[]
  fromuser?: number
  hasoutcome?: boolean
  /** In days. */
  age?: number
}

/** Moderators search by the words of a post, or by its poster. */
export interface MessageSearchQuery extends Page {
  subaction: 'searchall' | 'searchmemb'
  search: string
  exactonly?: boolean
}

/** Posts on a map, by where they are or by what they say. */
export interface MapQuery extends Partial<Bounds> {
  subaction: 'inbounds' | 'isochrones' | 'mygroups' | 'searchmess'
  groupid?: number | null
  search?: string
  messagetype?: PostType | 'All'
  collection?: 'Approved'
  /** Searches the member's communities instead of an area. */
  searchmygroups?: boolean
  exactonly?: boolean
}

/** What can be changed. Photos are sent as their ids, the place as the name of its postcode. */
export interface MessageChanges {
  msgtype?: PostType
  item?: string
  location?: string
  subject?: string
  textbody?: string | null
  attachments?: number[]
  availablenow?: number
  availableinitially?: number
  /** The community to which it goes when it is posted, or posted again. */
  groupid?: number
}

export type NewMessage = MessageChanges & { email?: string }

export interface NewOutcome {
  outcome: Outcome['outcome']
  happiness?: Happiness | null
  comment?: string | null
}

/** What its owner, or a moderator, does to a post beyond the actions that have a method of their own. */
export type MessageUpdate = { id: number } & (
  | ({ action: 'Outcome' } & NewOutcome)
  | { action: 'Promise' | 'Renege'; userid: number }
  | { action: 'Move'; groupid: number }
  | { action: 'BackToPending' }
)

const completePost = (post: Message) => withDefaults(post, { type: 'Other', subject: '' })

export class MessageAPI extends BaseAPI {
  async fetch(query: MessageQuery, logError?: LogError) {
    const sentBy = this.session.user()?.id
    const post = completePost(recordOf<Message>(await this.$get('/message', query, logError), 'message'))
    const asModerator = query.messagehistory && post.myrole === 'Non-member'
    // A visitor's answer lacks takers, promises and edits, which would seem to have been removed.
    const isVisitors = !post.mine && (posterIdOf(post) === sentBy || asModerator)
    if (sentBy && isVisitors) await this.$checkSession(sentBy)
    return post
  }

  async fetchMessages(query: MessageListQuery | MessageSearchQuery) {
    const answer = await this.$get<{ context?: Context }>('/messages', query)
    return { ...answer, messages: optionalListOf<Message>(answer, 'messages').map(completePost) }
  }

  async fetchOnMap(query: MapQuery) {
    return optionalListOf<MapMessage>(await this.$get('/messages', query), 'messages')
  }

  update(change: MessageUpdate) {
    // An outcome or a promise is also written into the chats about the post.
    const sends = ['Outcome', 'Promise', 'Renege'].includes(change.action)
    return sends ? this.$postOnce('/message', change) : this.$post('/message', change)
  }

  save(changes: { id: number } & MessageChanges) {
    return this.$patch('/message', changes)
  }

  async put(message: NewMessage) {
    return { id: payloadOf<number>(await this.$putOnce('/message', message), 'id') }
  }

  joinAndPost(id: number, email: string, logError?: LogError) {
    return this.$postOnce<{ groupid?: number; newuser?: number; newpassword?: string }>(
      '/message',
      { id, email, action: 'JoinAndPost', appVersion: memberAppVersion },
      logError,
    )
  }

  del(id: number) {
    return this.$del('/message', { id })
  }

  intend(id: number, outcome: Outcome['outcome'] | 'Repost') {
    return this.act('OutcomeIntended', { id, outcome })
  }

  view(id: number) {
    return this.act('View', { id })
  }

  approve(id: number, groupid: number, reply?: StandardReply) {
    return this.act('Approve', { id, groupid, ...NO_REPLY, ...reply })
  }

  reject(id: number, groupid: number, reply?: StandardReply) {
    return this.act('Reject', { id, groupid, ...NO_REPLY, ...reply })
  }

  /** Takes a post off a community. `del` is for one's own. */
  delete(id: number, groupid: number, reply?: StandardReply) {
    return this.act('Delete', { id, groupid, ...NO_REPLY, ...reply })
  }

  reply(id: number, groupid: number, reply: StandardReply) {
    return this.act('Reply', { id, groupid, ...NO_REPLY, ...reply })
  }

  spam(id: number, groupid: number) {
    return this.act('Spam', { id, groupid })
  }

  hold(id: number) {
    return this.act('Hold', { id })
  }

  release(id: number) {
    return this.act('Release', { id })
  }

  approveEdits(id: number) {
    return this.act('ApproveEdits', { id })
  }

  revertEdits(id: number) {
    return this.act('RevertEdits', { id })
  }

  partnerConsent(id: number, partner: string) {
    return this.act('PartnerConsent', { id, partner })
  }

  /** Without `userid`, the taker is not a known replier. */
  addBy(id: number, userid: number | null, count: number) {
    return this.act('AddBy', { id, userid, count })
  }

  removeBy(id: number, userid: number | null, count?: number) {
    return this.act('RemoveBy', { id, userid, count })
  }

  private act(
    action: string,
    fields: { id: number; [field: string]: unknown } & StandardReply,
  ): Promise<Answer> {
    const data = { action, ...fields }
    return sendsMail(fields) ? this.$postOnce('/message', data) : this.$post('/message', data)
  }
}
