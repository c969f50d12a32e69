/*
 * Types the state of a data export and the contents it delivers. DataExport holds the progress
 * and, as an optional field, the ExportedData. That record is put together from two unions of key
 * names, for the single values, and from the generic Listed, for the rows of each list.
 */
import type { Flag, Time } from './common'

/** An export of all that the network holds about somebody, while it is made and afterwards. */
export interface DataExport {
  started?: Time | null
  completed?: Time | null
  /** How many other exports come first. */
  infront: number
  /**
   * Optional independently of `completed`, so the type makes a reader test for it even when a
   * completion time is there.
   */
  data?: ExportedData
}

/**
 * Primitives only. Anything nested has to come in through the second parameter of Listed.
 */
type Value = string | number | boolean | null | undefined
/**
 * Only `id` is certain in a row; the named fields may be missing. Listed<'arrival' | 'subject', {
 * groups: … }[]> gives rows with a required `id` and `groups`, and an optional `arrival` and
 * `subject`.
 */
type Listed<Fields extends string, More = object> = ({ id: number } & Partial<Record<Fields, Value>> & More)[]

/**
 * Keys inside `Notifications`, one level below those of Single.
 */
type Choice =
  | 'Send_Facebook_notifications'
  | 'Send_notifications_for_apps'
  | 'Send_push_notifications_to_web_browsers'
  | 'Send_email_notifications_for_chat_messages'
  | 'Send_email_notifications_of_chat_messages_you_send'
  | 'Send_emails_about_notifications_on_the_site'

type Single =
  | 'Your_full_name'
  | 'Your_first_name'
  | 'Your_last_name'
  | 'Our_internal_ID_for_you'
  | 'Your_Yahoo_ID'
  | 'Yahoo_internal_ID_for_you'
  | 'Your_role_on_the_system'
  | 'Permissions_you_have_on_the_site'
  | 'When_you_joined_the_site'
  | 'When_you_last_accessed_the_site'
  | 'Hide_profile_picture'
  | 'Last_location_you_entered'
  | 'Last_location_you_posted_from'
  | 'Show_members_that_you_are_a_moderator'
  | 'Whether_we_can_publish_your_posts_outside_the_site'
  | 'Whether_we_can_scan_your_messages_to_protect_other_users'
  | 'Whether_your_email_is_bouncing'
  | 'Send_notifications_of_mod_work'
  | 'phone'
  | 'Number_of_remaining_invitations_you_can_send_to_other_people'

/** Shown unchanged, so most values may be of any primitive type. */
export interface ExportedData extends Partial<Record<Single, Value>> {
  /**
   * Null has to be ruled out before a choice is read, and each choice may still be absent.
   */
  Notifications: Partial<Record<Choice, Value>> | null
  giftaid?: { period: string; fullname: string; homeaddress: string }
  images: { thumb: string }[]
  logins: Listed<'added' | 'type' | 'lastaccess'>
  emails: Listed<'email' | 'added' | 'validated' | 'preferred' | 'ourdomain'>
  addresses: Listed<'singleline'>
  memberships: Listed<
    'namedisplay',
    { mysettings: { emailfrequency?: number; eventsallowed?: Flag; volunteeringallowed?: Flag } }
  >
  membershipshistory: Listed<'namedisplay' | 'added'>
  searches: Listed<'date' | 'term' | 'location'>
  invitations: Listed<'email' | 'date'>
  messages: Listed<'arrival' | 'subject', { groups: { namedisplay?: string }[] }>
  chatrooms: Listed<'date' | 'name', { messages: Listed<'date' | 'message'> }>
  ratings: Listed<'ratee'>
  newsfeed: Listed<'timestamp' | 'message'>
  newsfeed_likes: Listed<'timestamp'>
  newsfeed_reports: Listed<'timestamp' | 'newsfeedid'>
  stories: Listed<'headline' | 'story'>
  /**
   * With `never` no field is added, so a row is just its id.
   */
  stories_likes: Listed<never>
  aboutme: Listed<'timestamp' | 'text'>
  communityevents: Listed<'timestamp' | 'title'>
  volunteering: Listed<'timestamp' | 'title'>
  alerts: Listed<'responded' | 'subject' | 'response'>
  donations: Listed<'source' | 'TransactionID' | 'Payer' | 'PayerDisplayName' | 'timestamp' | 'GrossAmount'>
  /**
   * Rows here have no id, unlike those made with Listed, so a list on screen can't be keyed by
   * one. The same goes for `locations` and `images`.
   */
  bans: { date: Time; group: string; email: string }[]
  spammers: Listed<'added' | 'collection' | 'email' | 'reason'>
  spamdomains: Listed<'date' | 'domain'>
  locations: { date: Time; group: string; location: string }[]
  /**
   * The template expands to `user1` up to `user11`, the same keys as CommentLine in comment.ts.
   * They are spelled out again here, so a change to the number of lines has to be made in both.
   */
  comments: Listed<'date' | 'userid' | 'email' | `user${1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9 | 10 | 11}`>
  notifications: Listed<'date' | 'url'>
  logs: Listed<'timestamp' | 'type' | 'subtype' | 'text'>
  exports: Listed<'requested' | 'started' | 'completed'>
}
