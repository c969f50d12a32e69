/*
 * Takes a member's request for a copy of their data and hands the data over after a few polls.
 * POST stores the request under a random tag and returns its id and tag; GET finds the export by
 * that pair alone and counts the poll. Nothing is gathered while the queue lasts. The data
 * therefore show the tables as they are when the answer is sent, and each later poll gathers them
 * afresh.
 */
import type { DataExport, ExportedData } from '../../src/records/export'
import { addresses, addressRecord } from '../data/addresses'
import { chatMessages } from '../data/chats'
import { ratings } from '../data/feedback'
import { groups, memberships } from '../data/groups'
import { events } from '../data/logs'
import { now, Table } from '../data/network'
import { people, type Person } from '../data/people'
import { historyOf } from '../data/posts'
import { spammers } from '../data/spammers'
import { open, refuse, resource } from '../server/server'

/**
 * No start time is stored: `requested` serves as the start too, both in the progress and in the
 * list of exports.
 */
interface StoredExport {
  id: number
  tag: string
  userid: number
  requested: string
  /** How often the export's progress has been polled. */
  asked: number
}

const exports = new Table<StoredExport>(() => [])

/**
 * Gives undefined for a group that isn't in the table, so a membership or post is still exported,
 * without a name.
 */
const nameOf = (groupid: number) => groups.get(groupid)?.namedisplay

/**
 * Picks the person's rows out of each table by user id. The lists that are always empty at the end
 * are kinds of data that aren't gathered here; they keep their keys so that a reader of the export
 * finds a list under each.
 */
function dataOf(person: Person): ExportedData {
  const { id, settings } = person
  // Used twice below, for the current memberships and for their history, so both cover the same
  // groups.
  const mine = memberships.where(({ userid }) => userid === id)
  const notifications = settings?.notifications
  // Only what the person wrote, so the chatrooms below leave out the other side's messages and any
  // chat in which the person said nothing.
  const messages = chatMessages.where(({ userid }) => userid === id)
  return {
    Your_full_name: person.displayname,
    Your_first_name: person.firstname,
    Your_last_name: person.lastname,
    Our_internal_ID_for_you: id,
    Your_role_on_the_system: person.systemrole,
    Permissions_you_have_on_the_site: person.permissions?.join(', '),
    When_you_joined_the_site: person.added,
    When_you_last_accessed_the_site: person.lastaccess,
    Last_location_you_entered: settings?.mylocation?.name,
    Whether_your_email_is_bouncing: !!person.bouncing,
    phone: person.phone,
    Notifications: {
      Send_notifications_for_apps: notifications?.app,
      Send_push_notifications_to_web_browsers: notifications?.push,
      Send_email_notifications_for_chat_messages: notifications?.email,
      Send_email_notifications_of_chat_messages_you_send: notifications?.emailmine,
    },
    images: person.profile?.ours ? [{ thumb: person.profile.turl! }] : [],
    logins: [{ id, type: 'Native', added: person.added, lastaccess: person.lastaccess }],
    emails: (person.emails ?? []).map(({ id, email, preferred, ourdomain }) => ({
      id,
      email,
      preferred,
      ourdomain,
      added: person.added,
      validated: person.added,
    })),
    addresses: addresses
      .where(({ userid }) => userid === id)
      .map((one) => ({ id: one.id, singleline: addressRecord(one).singleline })),
    memberships: mine.map(({ id, groupid, mysettings }) => ({
      id,
      namedisplay: nameOf(groupid),
      mysettings,
    })),
    membershipshistory: mine.map(({ id, groupid, added }) => ({ id, namedisplay: nameOf(groupid), added })),
    messages: historyOf(person).map(({ id, arrival, subject, groupid }) => ({
      id,
      arrival,
      subject,
      groups: [{ namedisplay: nameOf(groupid) }],
    })),
    chatrooms: [...new Set(messages.map(({ chatid }) => chatid))].map((chatid) => {
      // The chat ids come from these same messages, so there is at least one here and the last can
      // be asserted for the room's date.
      const said = messages.filter((one) => one.chatid === chatid)
      return {
        id: chatid,
        date: said.at(-1)!.date,
        name: `Chat ${chatid}`,
        messages: said.map(({ id, date, message }) => ({ id, date, message })),
      }
    }),
    ratings: ratings.where(({ rater }) => rater === id).map(({ id, ratee }) => ({ id, ratee })),
    aboutme: person.aboutme ? [{ id, ...person.aboutme }] : [],
    spammers: spammers
      .where(({ byuserid }) => byuserid === id)
      .map((one) => ({
        id: one.id,
        added: one.added,
        collection: one.collection,
        reason: one.reason,
        email: people.get(one.userid)?.email,
      })),
    logs: events
      .where(({ userid }) => userid === id)
      .map(({ id, timestamp, type, subtype, text }) => ({ id, timestamp, type, subtype, text })),
    exports: exports
      .where(({ userid }) => userid === id)
      .map(({ id, requested }) => ({ id, requested, started: requested, completed: now() })),
    searches: [],
    invitations: [],
    newsfeed: [],
    newsfeed_likes: [],
    newsfeed_reports: [],
    stories: [],
    stories_likes: [],
    communityevents: [],
    volunteering: [],
    alerts: [],
    donations: [],
    bans: [],
    spamdomains: [],
    locations: [],
    comments: [],
    notifications: [],
  }
}

// Two other exports are ahead; each poll advances the queue by one.
const QUEUE = 2

/**
 * Turns the number of polls into a stage. With a QUEUE of 2, the first poll reports 2 ahead, the
 * second 1, the third 0 with a start time, and the fourth and later ones carry the data.
 */
function progressOf({ asked, requested, userid }: StoredExport): DataExport {
  if (asked <= QUEUE) return { infront: QUEUE + 1 - asked }
  if (asked === QUEUE + 1) return { infront: 0, started: requested }
  const person = people.get(userid) ?? refuse('No such export')
  // The completion time is that of the current poll, as none is stored. The export being answered
  // is also listed among the exports in its own data.
  return { infront: 0, started: requested, completed: now(), data: dataOf(person) }
}

resource('/export', {
  POST: (call) => {
    call.number('dup')
    const { id, tag } = exports.add({
      tag: crypto.randomUUID(),
      userid: call.me.id,
      requested: now(),
      asked: 0,
    })
    return { id, tag }
  },

  GET: open((call) => {
    const found = exports.get(call.number('id'))
    // An unknown id leaves `found` undefined, whose tag can't match a text, so a wrong id and a
    // wrong tag get the same refusal.
    if (found?.tag !== call.text('tag')) refuse('No such export')
    // Counts before the progress is worked out; the other way round, the first poll would report 3
    // ahead.
    found!.asked++
    return { export: progressOf(found!) }
  }),
})
