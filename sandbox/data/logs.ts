/*
 * Fills an event log with 200 sample entries and lets other code append to it through `note`. The
 * samples are computed from their position alone, by stepping through lists of different lengths,
 * so each start gives the same mix of kinds, people and groups. Position 0 is the newest and has
 * the highest id, and noted entries carry on from there with 201.
 */
import type { Time } from '../../src/records/common'
import { ago, now, Table } from './network'

/** A log entry with ids; a request gets the records that still exist. */
export interface Event {
  id: number
  timestamp: Time
  type: string
  subtype: string
  text?: string | null
  /**
   * The person the entry is about; `byuserid` is the one who acted. The two are equal when members
   * do something themselves.
   */
  userid?: number
  byuserid?: number
  groupid?: number
  msgid?: number
  stdmsgid?: number
  configid?: number
}

const KINDS: [type: string, subtype: string, text?: string][] = [
  ['Group', 'Joined', 'Manual'],
  ['Message', 'Received'],
  ['Group', 'Joined', 'Auto'],
  ['Message', 'Approved'],
  ['Group', 'Applied'],
  ['Message', 'Rejected', 'No selling'],
  ['Group', 'Left', 'by mail'],
  ['Message', 'Replied', 'Which size?'],
  ['Group', 'Edit'],
  ['Group', 'Autoapproved'],
  ['Message', 'Autoreposted', '2'],
  ['Message', 'Repost'],
  ['Message', 'ClassifiedSpam'],
  ['Message', 'Deleted', 'Posted twice'],
  ['Message', 'Hold'],
  ['Message', 'Release'],
  ['Message', 'Edit', 'Text body changed'],
  ['Message', 'Outcome', 'Taken'],
  ['Message', 'Autoapproved'],
  ['Message', 'WorryWords', 'Found "air rifle"'],
  ['Message', 'Teleported'],
  ['User', 'OurPostingStatus', 'MODERATED'],
  ['User', 'OurEmailFrequency', '24'],
  ['User', 'Login', 'by link'],
  ['User', 'Logout'],
  ['User', 'Created'],
  ['User', 'RoleChange', 'Moderator'],
  ['User', 'Merged', '#7 into #5'],
  ['User', 'Approved'],
  ['User', 'Rejected'],
  ['User', 'Deleted', 'asked to go'],
  ['User', 'Mailed', 'How is it going?'],
  ['User', 'Hold'],
  ['User', 'Release'],
  ['User', 'Suspect', 'Joined many groups quickly'],
  ['User', 'Split', '#7 out of #5'],
  ['User', 'MailOff'],
  ['User', 'EventsOff'],
  ['User', 'NewslettersOff'],
  ['User', 'RelevantOff'],
  ['User', 'VolunteersOff'],
  ['User', 'SuspendMail'],
  ['User', 'Bounce', '550 No such mailbox'],
  ['User', 'Unbounce'],
  ['User', 'PostcodeChange', 'SB1 2BB'],
  ['Config', 'Created', 'Ashcombe replies'],
  ['Config', 'Edit'],
  ['Config', 'Deleted', 'Old replies'],
  ['StdMsg', 'Created', 'No selling'],
  ['StdMsg', 'Edit'],
  ['StdMsg', 'Deleted', 'Try the shop'],
  ['Chat', 'Approved'],
]

/**
 * Matches parts of a subtype and minds capitals: 'Log' covers Login and Logout, and 'repost' is
 * needed besides 'Repost' for Autoreposted.
 */
const DONE_BY_MEMBERS = /Joined|Applied|Received|repost|Repost|Outcome|Log|Created|Off$|PostcodeChange/
/** The entries for which a moderator has written to a member. */
export const MOD_MAILS = ['Rejected', 'Replied', 'Mailed']

/** Some posts, and who made them. The last one is gone. */
const POSTS = [
  [101, 9],
  [102, 25],
  [103, 29],
  [106, 10],
  [131, 5],
  [141, 9],
  [9999, 8],
]

const COUNT = 200

/**
 * For n = 5 the kind is a rejected message and the post is 141 by member 9. Volunteer 2 acted, the
 * group is 1, the standard message is 2, the id is 195 and the age 26 hours.
 */
function sample(n: number): Event {
  const [type, subtype, text] = KINDS[n % KINDS.length]!
  const [msgid, poster] = POSTS[n % POSTS.length]!
  // Messages belong to whoever made the post; other entries go round the ids 5 to 24.
  const userid = type === 'Message' ? poster : 5 + ((n * 7) % 20)
  const volunteer = 1 + (n % 2)
  const isNobody = n % 19 === 18
  const who = isNobody ? {} : { userid, byuserid: DONE_BY_MEMBERS.test(subtype) ? userid : volunteer }
  // Position 22 and each 23rd after it has no group. Of the rest, every fifth is in group 2.
  const groupid = n % 23 === 22 ? undefined : n % 5 === 4 ? 2 : 1
  const stdmsgid = MOD_MAILS.includes(subtype) ? 2 : undefined

  // Each type keeps just the ids that suit it. A type added to `KINDS` needs an entry here, or its
  // events carry no ids.
  const about: Record<string, Partial<Event>> = {
    Group: { ...who, groupid, msgid: subtype === 'Autoapproved' ? msgid : undefined },
    Message: { ...who, groupid, msgid, stdmsgid },
    User: { ...who, groupid, stdmsgid },
    Config: { byuserid: volunteer, configid: 1 },
    StdMsg: { byuserid: volunteer, stdmsgid: 1 },
    Chat: who,
  }
  return { id: COUNT - n, timestamp: ago({ hours: 1 + 5 * n }), type, subtype, text, ...about[type] }
}

export const events = new Table<Event>(() => Array.from({ length: COUNT }, (_, n) => sample(n)))

/**
 * `about` is spread first, so it cannot override the type or the time.
 */
export const note = (
  type: string,
  subtype: string,
  about: Omit<Event, 'id' | 'timestamp' | 'type' | 'subtype'>,
) => events.add({ ...about, type, subtype, timestamp: now() })
