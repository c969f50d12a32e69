/*
 * Turns a log entry into the parts of a sentence, the person to list it under and a flag for
 * entries to show in red. The type and then the subtype pick a function from a table, which
 * returns a nested list of words, people, groups and posts with gaps where the entry lacks data.
 * That list is then flattened into pieces in reading order, without the gaps. Nothing is rendered
 * here: pieces for a group, a post or a standard message carry no data of their own, so whoever
 * draws them needs the log entry as well.
 */
import type { Log, LogUser } from '@/records/log'

/** One part of the sentence that says what happened. */
export type Piece =
  | { kind: 'text'; text: string; class?: string }
  | { kind: 'user'; user: LogUser; suffix?: string }
  | { kind: 'group'; tag?: string }
  | { kind: 'post'; tag?: string; notext?: boolean }
  | { kind: 'stdmsg' }

/** Empty parts are left out. */
type Sentence = (Piece | string | false | null | undefined | Sentence)[]

/**
 * Takes the style first and the text later, so that one style can be reused. Missing or empty text
 * gives false, which is dropped when the sentence is flattened.
 */
const styled = (style: string) => (text?: string | null) =>
  !!text && ({ kind: 'text', text, class: style } as const)
const italic = styled('fst-italic')
const aside = styled('small text-muted')
/**
 * The suffix belongs to the name, so a closing bracket or colon follows it without a space and
 * vanishes with it when there is no user.
 */
const person = (user?: LogUser, suffix?: string) => user && ({ kind: 'user', user, suffix } as const)
const group = (tag?: string): Piece => ({ kind: 'group', tag })
const post: Piece = { kind: 'post' }
const postAlone = (tag?: string): Piece => ({ kind: 'post', tag, notext: true })
const stdmsg: Piece = { kind: 'stdmsg' }

/**
 * Without a user the whole phrase is left out, so no lone 'from' remains.
 */
const from = ({ user }: Log) => user && ['from', person(user)]
/**
 * True only when both people are known and differ. If either is missing, the entry reads as the
 * member's own act.
 */
const byAnother = ({ user, byuser }: Log) => !!user && !!byuser && user.id !== byuser.id
const member = ({ user }: Log) => [person(user), group('on')]

/**
 * Keys are the values stored in the text of a log entry. One that is not listed here gives
 * undefined, and the sentence then goes without a status.
 */
const POSTING_STATUSES: Record<string, string> = {
  UNCHANGED: 'Unchanged',
  MODERATED: 'Moderated',
  UNMODERATED: 'Unmoderated',
  DEFAULT: 'Group Settings',
  PROHIBITED: "Can't Post",
}

/**
 * Offers and wanteds read as posted, other types as emailed. A source header 'Yahoo-Web' is shown
 * as 'via Web', and a post is called pending by the collection of its first group only. An entry
 * without its message gives an empty sentence.
 */
function received({ message }: Log): Sentence {
  if (!message) return []
  if (message.type === 'Offer' || message.type === 'Wanted') {
    const source = message.sourceheader?.replace('Yahoo-', '')
    return [
      ['Posted', postAlone('to')],
      source && ['via', aside(source)],
      message.groups?.[0]?.collection === 'Pending' && styled('text-warning-emphasis')('currently Pending'),
    ]
  }
  return message.deleted
    ? [italic(`Emailed message #${message.id} which has been deleted (typically email chat reply)`)]
    : ['Emailed', italic(message.subject), 'to', italic(message.envelopeto)]
}

/**
 * The outer key is the type of an entry and the inner one its subtype, both spelled exactly as
 * logged. The values are functions, so only the sentence that is needed gets built, and they must
 * cope with absent fields.
 */
const SENTENCES: Record<string, Record<string, (log: Log) => Sentence>> = {
  Group: {
    // With text 'Manual' the member pressed the button; any other text is taken as joining by
    // posting or replying. Without text the aside is left out.
    Joined: (log) => [
      ['Joined', group()],
      byAnother(log) && ['(added by', person(log.byuser, ')')],
      log.text &&
        aside(
          log.text === 'Manual' ? 'Clicked on Join button' : 'Joined automatically when posting/replying',
        ),
    ],
    Applied: () => ['Applied to', group()],
    // The text, such as 'by mail', is shown only when somebody else removed the member.
    Left: (log) =>
      byAnother(log) ? ['Removed member', person(log.user), 'from', group(), log.text] : ['Left', group()],
    Edit: () => ['Edited group settings', group('for')],
    Autoapproved: () => ['Auto-approved', post, group('on')],
  },
  Message: {
    Received: received,
    Autoreposted: (log) => ['Autoreposted', post, 'repost', log.text, from(log)],
    Repost: ({ user }) => ['Manual repost of', post, user && ['by', person(user)]],
    Approved: (log) => ['Approved message', post, from(log)],
    ClassifiedSpam: (log) => ['Sent spam', postAlone('to'), from(log)],
    Rejected: (log) => ['Rejected', post, from(log)],
    // The standard message is named only along with a text. With neither, the sentence is just
    // 'Modmail sent'.
    Replied: (log) => [
      'Modmail sent',
      log.text && ['with', italic(log.text), log.stdmsg ? stdmsg : 'using mail'],
    ],
    Deleted: (log) => ['Deleted', post, from(log)],
    Hold: (log) => ['Held', post, from(log)],
    Release: (log) => ['Released', post, from(log)],
    Edit: (log) => [
      'Edited',
      postAlone(),
      byAnother(log) && person(log.byuser),
      'Details:',
      log.text,
      from(log),
    ],
    Outcome: (log) => ['Marked', postAlone(), 'as', italic(log.text), from(log)],
    Autoapproved: () => ['Auto-approved', post],
    WorryWords: ({ text }) => ['Flagged', postAlone(), text],
  },
  User: {
    // The empty list is deliberate output, not a gap: it shows nothing, whereas undefined would
    // bring up the unknown-type wording.
    OurPostingStatus: (log) =>
      log.group ? ['Set Posting Status to', POSTING_STATUSES[log.text ?? ''], group('on')] : [],
    OurEmailFrequency: ({ text }) => ['Set Email Frequency to', text, group('on')],
    Login: ({ text }) => ['Logged in', styled('small text-muted fst-italic')(text)],
    Logout: () => ['Logged out'],
    Created: () => ['User Created'],
    RoleChange: ({ text }) => ['Role', group('on'), 'changed to', text],
    Merged: ({ text }) => ['Merged with another user -', text],
    Approved: (log) => ['Approved member', member(log), stdmsg],
    Rejected: (log) => ['Rejected member', member(log), stdmsg],
    // Whether byuser is set decides between a rejection and the member leaving; the reason in
    // brackets appears only for leaving.
    Deleted: (log) => [
      log.byuser ? 'Rejected member' : ['User left platform', log.text && `(${log.text})`],
      member(log),
      stdmsg,
    ],
    Mailed: ({ text }) => ['Mod sent', italic(text), stdmsg],
    Hold: (log) => ['Held member', member(log)],
    Release: (log) => ['Released member', member(log)],
    // The colon is added only if a text follows the name.
    Suspect: ({ user, text }) => ['Flagged', person(user, text ? ':' : undefined), text],
    Split: ({ text }) => ['Split out into two users -', text],
    MailOff: () => ['Turned digests off by email'],
    EventsOff: () => ['Turned events off by email'],
    NewslettersOff: () => ['Turned newsletters off by email'],
    RelevantOff: () => ['Turned off "interested in" mails by email'],
    VolunteersOff: () => ['Turned off volunteering mails by email'],
    SuspendMail: () => ['Stop mailing this member as they are bouncing.'],
    Bounce: ({ text }) => [text],
    Unbounce: () => ['Reactivated to start sending mail again'],
    PostcodeChange: ({ text }) => ['Postcode set to', text],
  },
  Config: {
    Created: ({ text }) => ['Created config', text],
    Deleted: ({ text }) => ['Deleted config', text],
    Edit: ({ config }) => ['Edited config', config?.name],
  },
  StdMsg: {
    Created: ({ text }) => ['Created standard message', text],
    Deleted: ({ text }) => ['Deleted standard message', text],
    Edit: (log) => ['Edited standard message', log.stdmsg?.title],
  },
  Chat: {
    Approved: ({ user }) => ['Approved chat message for', person(user)],
  },
}

/**
 * Entries are matched as type, one space and subtype, the same way describeLog joins them.
 */
const IN_RED = ['Message Rejected', 'Message Replied', 'Message Deleted', 'Message WorryWords', 'User Mailed']

/**
 * Goes through nested lists depth first, so the order of words is kept at any depth. For example,
 * ['Posted', ['to', false]] becomes two text pieces, 'Posted' and 'to'.
 */
const piecesOf = (sentence: Sentence): Piece[] =>
  sentence.flatMap((part): Piece[] => {
    if (!part) return []
    if (Array.isArray(part)) return piecesOf(part)
    return [typeof part === 'string' ? { kind: 'text', text: part } : part]
  })

/** Who a log entry is listed under, and what happened. */
export function describeLog(log: Log) {
  const { type, subtype } = log
  // Undefined for a type the table doesn't know, which is why the lookups below are guarded.
  const ofType = SENTENCES[type]
  // A known type with an unknown subtype is named in the sentence, as in 'Unknown log type User
  // subtype Teleported'. For an unknown type the list holds only undefined, so no pieces come out.
  const unknown = [ofType && styled('text-muted')(`Unknown log type ${type} subtype ${subtype}`)]
  // Somebody added by a moderator is listed as the one who joined; the sentence itself then says
  // who added them.
  const wasAdded = type === 'Group' && subtype === 'Joined' && byAnother(log)
  return {
    actor: wasAdded ? log.user : (log.byuser ?? log.user ?? log.message?.fromuser),
    pieces: piecesOf(ofType?.[subtype]?.(log) ?? unknown),
    danger: IN_RED.includes(`${type} ${subtype}`),
  }
}
