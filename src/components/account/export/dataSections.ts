/*
 * Turns the raw records of a data export into a list of titled sections for display. sectionsOf is
 * the way in: it sets fixed titles and introductions beside the person's data, and sends lists of
 * records through rows, which builds cells with small helpers such as text, date, strong and page.
 * Pictures, posts, chats and ratings are passed on as records instead. The export itself is not
 * changed. Missing lists become empty ones, and what concerns only moderators is left out for
 * everybody else.
 */
import type { Flag, Time } from '@/records/common'
import type { ExportedData } from '@/records/export'
import { dateonly, datetime } from '@/utils/dates'
import { twem } from '@/utils/emoji'
import { plural } from '@/utils/plural'
import { pounds } from '@/utils/pounds'

/** A piece of a row: plain text, bold text, or a link to a page. */
export type Cell = string | { strong: string } | { link: string; to: string }

/**
 * One line of a section, made by rows from one record. The id is the index in the list that rows
 * was given, so it changes if records are filtered or sorted differently beforehand.
 */
interface Row {
  /** Its place in the list: not all records have an id. */
  id: number
  /**
   * The order is fixed but the number isn't: a search without a location has three cells, one with
   * a location has four. Only false is removed, so an empty text stays as a cell.
   */
  cells: Cell[]
}

/** A section of the data export. Each uses only the fields that it needs. */
export interface Section {
  /**
   * Not unique: two sections are called Notifications, one with the settings and one with the
   * clicks, so a title alone can't serve as a key.
   */
  title: string
  /**
   * Fixed words, except in the section for the phone number, where the number itself stands here.
   */
  intro?: string
  /**
   * Completes the last sentence of the intro, as Settings does after 'leave groups from'. Such an
   * intro therefore has no full stop.
   */
  introEnd?: { link: string; to: string }
  /**
   * Values go in as the export has them, apart from the two dates, which are formatted first. A
   * fact without a value keeps its place in the list, so whoever shows it must cope with null and
   * undefined.
   */
  facts?: [label: string, value: unknown][]
  /**
   * Undefined where a section has no list at all, and an empty array where the list has no
   * records. The rows helper returns an array in both cases of a missing or empty list.
   */
  rows?: Row[]
  /** How many rows show before somebody asks for the rest. */
  limit?: number
  /**
   * This field and the three after it carry records as exported, not cells. Each is set in one
   * section only, with an empty array for a missing list, so a defined value tells which kind of
   * section it is.
   */
  pictures?: ExportedData['images']
  posts?: ExportedData['messages']
  chats?: ExportedData['chatrooms']
  ratings?: ExportedData['ratings']
}

/**
 * Login types that are shown in other words than their own. A type that isn't a key here is shown
 * as it is: Native becomes 'Email / password', while Google stays Google.
 */
const LOGINS: Record<string, string> = { Native: 'Email / password', Link: 'Email link / password' }

const text = (value: unknown) => twem(String(value ?? ''))
/**
 * The cast lets a field of any type through unchecked. 2024-03-05T12:00:00Z gives '5th March,
 * 2024' and a missing date gives an empty text, so words around it remain, as in 'added '.
 */
const date = (time: unknown) => dateonly(time as Time)
/**
 * Inside the body, the parameter hides the function of the same name.
 */
const time = (time: unknown) => datetime(time as Time)
/**
 * Gives an object even for an empty value, so the cell stays in the row. A caller that wants no
 * cell has to pass false instead.
 */
const strong = (value: unknown) => ({ strong: text(value) })
/**
 * An id of 8 with the path chitchat leads to /chitchat/8. The id is put in without a check or
 * encoding, so the record must have one. The path goes without slashes, as they are added here.
 */
const page = (link: string, path: string, id: unknown) => ({ link, to: `/${path}/${id}` })
/**
 * A setting that is missing counts as off, like 0. The text '0' would count as on, so flags have
 * to be numbers or booleans by now.
 */
const onOff = (flag?: Flag) => (flag ? 'On' : 'Off')

/**
 * Expects a real number, as readAnswer makes of emailfrequency within mysettings. The text '-1'
 * would miss the strict comparison below.
 */
function frequency(hours?: number) {
  // Has to come first: -1 is truthy and would otherwise be worded as a number of hours.
  if (hours === -1) return 'Immediately'
  // 0 and a missing setting both give 'Never', while 1 gives '1 hour' and 24 gives '24 hours'.
  return hours ? plural(hours, 'hour') : 'Never'
}

/** A list that the server has left out is an empty one. */
const rows = <Item>(items: Item[] | undefined, cells: (item: Item) => (Cell | false)[]): Row[] =>
  (items ?? []).map((item, id) => ({ id, cells: cells(item).filter((cell) => cell !== false) }))

/** All that an export holds, in the order in which people read it. */
export function sectionsOf(data: ExportedData, mod: boolean): Section[] {
  // Without a Gift Aid record its whole section is left out, unlike the lists, whose sections stay
  // even when they are empty.
  const { giftaid } = data
  // The capital matters: this is the record of notification settings, while data.notifications in
  // lower case lists the clicks on notifications. The settings may be null, and the empty object
  // then leaves each of their facts without a value.
  const notifications = data.Notifications ?? {}
  // Made for spreading into a list, of facts as well as of sections: others get an empty array,
  // which adds nothing. The arguments are built before the call even when they are then thrown
  // away, so they must not fail on lists that are missing from an ordinary member's export.
  const forMods = <Entry>(...entries: Entry[]) => (mod ? entries : [])

  // The order here is the order on the page. Some sections shape their records first: email
  // addresses leave out those with ourdomain set, and notes on users gather user1 to user11 into
  // one cell, skipping the empty ones. The cast to 'user1' there only satisfies the compiler, as
  // the real key is built from the index: 0 gives user1 and 10 gives user11. A limit of Infinity
  // shows all rows at once, and the 0 for logs shows none until somebody asks.
  return [
    {
      title: 'About you',
      facts: [
        ['Your full name:', data.Your_full_name],
        ['Your first name:', data.Your_first_name],
        ['Your last name:', data.Your_last_name],
        ['Our internal ID for you:', data.Our_internal_ID_for_you],
        ['Your Yahoo ID:', data.Your_Yahoo_ID],
        ["Yahoo's internal ID for you:", data.Yahoo_internal_ID_for_you],
        ['Your role on the system:', data.Your_role_on_the_system],
        ['Permissions you have on the site:', data.Permissions_you_have_on_the_site],
        ['When you joined the site:', date(data.When_you_joined_the_site)],
        ['When you last accessed the site:', date(data.When_you_last_accessed_the_site)],
      ],
    },
    {
      title: 'Your settings',
      facts: [
        ['Hide profile picture:', data.Hide_profile_picture],
        ['Last location you entered:', data.Last_location_you_entered],
        ['Last location you posted from:', data.Last_location_you_posted_from],
        ...forMods<[string, unknown]>([
          'Show members that you are a moderator',
          data.Show_members_that_you_are_a_moderator,
        ]),
        [
          'Whether we can publish your OFFERs/WANTEDs outside the site:',
          data.Whether_we_can_publish_your_posts_outside_the_site,
        ],
        [
          'Whether we can scan your messages to protect other users:',
          data.Whether_we_can_scan_your_messages_to_protect_other_users,
        ],
      ],
    },
    { title: 'Your profile pictures', pictures: data.images ?? [] },
    {
      title: 'Logins',
      intro: 'These are the ways in which you have registered to use the site.',
      rows: rows(data.logins, ({ added, type, lastaccess }) => [
        date(added),
        LOGINS[String(type)] ?? text(type),
        `Last used ${date(lastaccess)}`,
      ]),
      limit: Infinity,
    },
    {
      title: 'Email addresses',
      facts: [['Whether your preferred email is bouncing:', data.Whether_your_email_is_bouncing]],
      rows: rows(
        data.emails?.filter(({ ourdomain }) => !ourdomain),
        ({ email, added, validated, preferred }) => [
          text(email),
          `added ${date(added)}`,
          validated ? `validated ${date(validated)}` : 'not validated',
          !!preferred && '(preferred email)',
        ],
      ),
      limit: Infinity,
    },
    {
      title: 'Your addresses',
      rows: rows(data.addresses, ({ singleline }) => [text(singleline)]),
      limit: Infinity,
    },
    ...(giftaid
      ? [
          {
            title: 'Gift Aid',
            facts: [
              ['Period covered:', giftaid.period],
              ['Full name:', giftaid.fullname],
              ['Home address:', giftaid.homeaddress],
            ] as Section['facts'],
          },
        ]
      : []),
    {
      title: 'Notifications',
      facts: [
        ['Send Facebook notifications:', notifications.Send_Facebook_notifications],
        ['Send notifications for Android/IOS apps:', notifications.Send_notifications_for_apps],
        ['Send push notifications to web browsers:', notifications.Send_push_notifications_to_web_browsers],
        ...forMods<[string, unknown]>([
          'Send email notifications of mod work:',
          data.Send_notifications_of_mod_work,
        ]),
        [
          'Send email notifications for chat messages:',
          notifications.Send_email_notifications_for_chat_messages,
        ],
        [
          'Send email notifications of chat messages you send:',
          notifications.Send_email_notifications_of_chat_messages_you_send,
        ],
        [
          'Send emails about notifications on the site:',
          notifications.Send_emails_about_notifications_on_the_site,
        ],
      ],
    },
    ...(data.phone ? [{ title: 'Phone number', intro: text(data.phone) }] : []),
    {
      title: 'Memberships',
      intro: 'Which communities you are a member of. You can change your settings or leave groups from',
      introEnd: { link: 'Settings', to: '/settings' },
      rows: rows(data.memberships, ({ namedisplay, mysettings }) => [
        text(namedisplay),
        frequency(mysettings?.emailfrequency),
        `Community Event mails ${onOff(mysettings?.eventsallowed)}`,
        `Volunteering mails ${onOff(mysettings?.volunteeringallowed)}`,
      ]),
    },
    {
      title: 'Memberships History',
      intro: 'When you joined or rejoined communities.',
      rows: rows(data.membershipshistory, ({ namedisplay, added }) => [
        text(namedisplay),
        `joined ${date(added)}`,
      ]),
    },
    {
      title: 'Searches',
      intro: "Here's what you've searched for:",
      rows: rows(data.searches, ({ date: searched, term, location }) => [
        date(searched),
        'Searched for',
        strong(term),
        !!location && `near ${text(location)}`,
      ]),
    },
    {
      title: 'Invitations',
      facts: [
        [
          'Number of remaining invitations you can send to other people:',
          data.Number_of_remaining_invitations_you_can_send_to_other_people,
        ],
      ],
      rows: rows(data.invitations, ({ email, date: sent }) => [
        'You invited',
        strong(email),
        `on ${date(sent)}`,
      ]),
    },
    { title: 'Posts', posts: data.messages ?? [] },
    {
      title: 'Chats',
      intro: 'This just shows messages you have sent, not those from other people.',
      chats: data.chatrooms ?? [],
    },
    {
      title: 'Ratings',
      intro: 'These are other trovanars that you have given a thumbs up or down to. Your rating is in blue.',
      ratings: data.ratings ?? [],
    },
    {
      title: 'ZizuVivo',
      intro: "This just shows what you have posted, or replies you've made.",
      rows: rows(data.newsfeed, ({ id, timestamp, message }) => [
        date(timestamp),
        text(message),
        page('View thread', 'chitchat', id),
      ]),
    },
    {
      title: 'ZizuVivo Loves',
      intro: "These are any ZizuVivo posts you've loved.",
      rows: rows(data.newsfeed_likes, ({ id, timestamp }) => [
        date(timestamp),
        page('View thread', 'chitchat', id),
      ]),
    },
    {
      title: 'ZizuVivo Reports',
      intro: "These are any ZizuVivo posts you've reported.",
      rows: rows(data.newsfeed_reports, ({ timestamp, newsfeedid }) => [
        date(timestamp),
        page('View thread', 'chitchat', newsfeedid),
      ]),
    },
    {
      title: 'Stories',
      intro: "These are any stories you've told us.",
      rows: rows(data.stories, ({ headline, story }) => [strong(headline), text(story)]),
    },
    {
      title: 'Stories Loves',
      intro: "These are any stories you've loved.",
      rows: rows(data.stories_likes, ({ id }) => [page('View story', 'story', id)]),
    },
    {
      title: 'About Me',
      intro: `These are any "about me" info you've given us`,
      rows: rows(data.aboutme, ({ timestamp, text: words }) => [date(timestamp), text(words)]),
    },
    {
      title: 'Community Events',
      intro: "These are community events which you've created.",
      rows: rows(data.communityevents, ({ id, timestamp, title }) => [
        date(timestamp),
        text(title),
        page('Details', 'communityevent', id),
      ]),
    },
    {
      title: 'Volunteering Opportunities',
      intro: "These are volunteering opportunities which you've created.",
      rows: rows(data.volunteering, ({ id, timestamp, title }) => [
        date(timestamp),
        text(title),
        page('Details', 'volunteering', id),
      ]),
    },
    ...forMods<Section>({
      title: 'Alerts',
      intro: "These are messages you've sent to volunteers on behalf of a Trovana team.",
      rows: rows(data.alerts, ({ responded, subject, response }) => [
        date(responded),
        text(subject),
        text(response),
      ]),
    }),
    {
      title: 'Donations',
      intro: 'These are any donations you have made via the site to support Trovana.',
      rows: rows(data.donations, (donation) => [
        text(donation.source),
        `ref ${text(donation.TransactionID)}`,
        text(donation.Payer),
        text(donation.PayerDisplayName),
        date(donation.timestamp),
        pounds(text(donation.GrossAmount)),
      ]),
    },
    ...forMods<Section>(
      {
        title: 'Bans',
        intro: 'These are users you have banned (except spammers).',
        rows: rows(data.bans, (ban) => [date(ban.date), text(ban.group), text(ban.email)]),
      },
      {
        title: 'Spammers',
        intro: 'These are users you have reported as spammers.',
        rows: rows(data.spammers, ({ added, collection, email, reason }) => [
          date(added),
          `${text(collection)} ${text(email)}`,
          text(reason),
        ]),
      },
      {
        title: 'Whitelisted domains',
        intro:
          'You see chat messages to review, and some of these may contain links. These are domains where you have marked a link as not spam.',
        rows: rows(data.spamdomains, ({ date: marked, domain }) => [date(marked), text(domain)]),
      },
      {
        title: 'Excluded locations',
        intro: 'These are locations that you have excluded from the group mapping.',
        rows: rows(data.locations, ({ date: excluded, group, location }) => [
          date(excluded),
          text(group),
          text(location),
        ]),
      },
      {
        title: 'Notes on users',
        intro: 'These are mod notes that you have made on users.',
        rows: rows(data.comments, ({ date: noted, userid, email, ...note }) => [
          date(noted),
          `#${text(userid)} ${text(email)}`,
          Array.from({ length: 11 }, (_, i) => text(note[`user${i + 1}` as 'user1']))
            .filter(Boolean)
            .join(' '),
        ]),
      },
    ),
    {
      title: 'Notifications',
      intro: "These are when you've clicked on notifications for the site.",
      rows: rows(data.notifications, ({ date: clicked, url }) => [date(clicked), !!url && text(url)]),
    },
    {
      title: 'Logs',
      intro:
        "These are detailed internal logs relating to your activity. There may be a very large number of these, and they're not very interesting - but you can view them if you like.",
      rows: rows(data.logs, ({ timestamp, type, subtype, text: words }) => [
        time(timestamp),
        text(type),
        text(subtype),
        text(words),
      ]),
      limit: 0,
    },
    {
      title: 'Exports',
      intro: "These are any other times you've viewed this data.",
      rows: rows(data.exports, ({ requested, started, completed }) => [
        `Requested ${time(requested)}`,
        `Started ${time(started)}`,
        `Completed ${time(completed)}`,
      ]),
    },
  ]
}
