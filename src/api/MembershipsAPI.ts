import type { Answer, Context, Flag, StandardReply } from '@/records/common'
import type { MySettings, Role } from '@/records/group'
import type { Feedback, Happiness, Member, PostingStatus, Rating } from '@/records/member'
import { BaseAPI, type LogError } from './BaseAPI'
import { listOf, withDefaults } from './payload'
import { NO_REPLY, sendsMail } from './standardReply'

/** Whose membership of which group. */
export interface MembershipKey {
  userid: number
  groupid: number
}

interface Page {
  /** Absent or null for all of one's communities, -2 for the whole network. */
  groupid?: number | null
  context?: Context | null
  limit?: number
  /** False asks for whole records. */
  summary?: boolean
}

export interface MemberListQuery extends Page {
  collection: 'Approved' | 'Spam' | 'Related'
  search?: string | null
  /** 0 for everybody, 1 with notes, 2 the moderators, 3 bouncing, 5 banned. */
  filter?: number | string
}

export type FeedbackFilter = Happiness | 'Comments'

export interface FeedbackQuery extends Page {
  filter?: FeedbackFilter
}

/** What a group may mail to a member. */
export interface MailSettings {
  emailfrequency?: number
  eventsallowed?: Flag
  volunteeringallowed?: Flag
}

export interface MembershipChanges extends MailSettings {
  settings?: MySettings
  /** The rest is for moderators. */
  role?: Role
  ourpostingstatus?: PostingStatus | null
  action?: 'Approve' | 'SpamIgnore'
}

/** Some lists name the member as `fromuser` instead. */
function withUserid(member: Member & { fromuser?: number }): Member {
  const named = withDefaults(member, { userid: member.fromuser })
  return named.relatedto ? { ...named, relatedto: withUserid(named.relatedto) } : named
}

export class MembershipsAPI extends BaseAPI {
  /** The answer as it comes. `fetchMembers` and `fetchFeedback` make lists of it. */
  fetch(query: object, logError?: LogError) {
    return this.$get<{ ratings?: Rating[]; context?: Context }>('/memberships', query, logError)
  }

  async fetchMembers(query: MemberListQuery) {
    const answer = await this.fetch(query)
    return { ...answer, members: listOf<Member>(answer, 'members').map(withUserid) }
  }

  /** What members said when their posts were done with, and the thumbs that they gave each other. */
  async fetchFeedback(query: FeedbackQuery) {
    const answer = await this.fetch({ ...query, collection: 'Happiness' })
    const members = listOf<Feedback>(answer, 'members').map((entry) =>
      withDefaults(entry, { user: { id: entry.fromuser, displayname: '' } }),
    )
    return { ...answer, members }
  }

  update(changes: MembershipKey & MembershipChanges) {
    return this.$patch('/memberships', changes)
  }

  joinGroup(place: MembershipKey) {
    return this.$put('/memberships', place)
  }

  leaveGroup(place: MembershipKey) {
    return this.$del('/memberships', place)
  }

  /** Ends a membership that is known by its own id. */
  del(id: number) {
    return this.$del('/memberships', { id })
  }

  /** Nobody who is banned can join again. */
  ban(place: MembershipKey) {
    return this.$del('/memberships', { ...place, ban: true })
  }

  unban(place: MembershipKey) {
    return this.act('Unban', place)
  }

  hold(place: MembershipKey) {
    return this.act('Hold', place)
  }

  release(place: MembershipKey) {
    return this.act('Release', place)
  }

  reply(place: MembershipKey, reply: StandardReply) {
    return this.act('Leave Approved Member', { ...place, ...NO_REPLY, ...reply })
  }

  /** Takes somebody out of a group, with a mail that says so. */
  delete(place: MembershipKey, reply?: StandardReply) {
    return this.act('Delete Approved Member', { ...place, ...NO_REPLY, ...reply })
  }

  happinessReviewed(seen: MembershipKey & { happinessid: number }) {
    return this.$post('/memberships', seen)
  }

  private act(action: string, fields: MembershipKey & StandardReply): Promise<Answer> {
    const data = { action, ...fields }
    return sendsMail(fields) ? this.$postOnce('/memberships', data) : this.$post('/memberships', data)
  }
}
