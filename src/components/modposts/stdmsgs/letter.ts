/*
 * Composes the subject, body and item name with which a moderator's standard message starts, all
 * from one Occasion. For subject and body the case is corrected first where the message asks for
 * it, then variables such as $membername are filled in, and emoji codes are converted last. The
 * values come from the post, the member, the group and the recipient's posting history. Nothing
 * that is passed in gets changed. A separate check warns of outdated words in a text.
 */
import type { MyGroup } from '@/records/group'
import type { Member, ModeratedUser, PostingHistory } from '@/records/member'
import type { Message } from '@/records/message'
import type { StdMsg } from '@/records/modconfig'
import { SUBJECT_REGEX } from '@/utils/constants'
import { correctCase } from './correctCase'
import { dayjs } from '@/utils/dates'
import { ownEmail } from '@/utils/emails'
import { twem } from '@/utils/emoji'
import { posterOf } from '@/utils/posts'
import { settings } from '@/utils/settings'

/** Who writes to whom about what, for the text of a standard message. */
export interface Occasion {
  stdmsg: Partial<StdMsg>
  /** The post that is answered, or the member who is written to. */
  message?: Message
  /**
   * If this is set, it takes precedence over the poster of the message as the recipient.
   */
  member?: Member
  group?: MyGroup
  /** The moderator's name. */
  myname?: string
}

/**
 * This also goes into a regular expression as it is, so it must not contain characters that are
 * special there.
 */
const NETWORK = 'Trovana'
/**
 * The limit itself is excluded: 30 days ago is recent, 31 is not.
 */
const RECENT_DAYS = 31
const POST_TYPES = ['Offer', 'Taken', 'Wanted', 'Received', 'Other']

export const isEdit = ({ stdmsg }: Occasion) => stdmsg.action === 'Edit'

const recipient = ({ message, member }: Occasion): ModeratedUser | Member | undefined =>
  member ?? (message && posterOf(message))

/** The mail address that a moderator's letter goes to. */
export function addressOf(occasion: Occasion): string | undefined {
  if (occasion.member) return occasion.member.email
  return ownEmail(recipient(occasion)?.emails)
}

const mediumDate = (time?: string | null) => (time ? dayjs(time).format('lll') : '')

/**
 * Each entry ends with a line break, the last one too, so text that follows the variable starts on
 * a new line. No entries give an empty string.
 */
const lines = (entries: { date?: string; subject: string }[]) =>
  entries.map(({ date, subject }) => `${mediumDate(date)} - ${subject}\n`).join('')

const dated = (entries: PostingHistory[]) =>
  entries.map(({ postdate, arrival, subject }) => ({ date: postdate ?? arrival, subject }))

// These are also found when they are written in another case.
const ANY_CASE = /^(num)?recent|^duplicatemessages$/i

/** What each variable stands for. One that is missing here stays in the text as it is written. */
function valuesOf(occasion: Occasion): Record<string, string | number | null | undefined> {
  const { message, member, group, myname } = occasion
  const person = recipient(occasion)
  const sender = member ? member.email : person?.realemail || message?.fromaddr
  const memberid = sender ? (sender.includes('@') ? sender.split('@')[0] : '') : person?.displayname

  const values: ReturnType<typeof valuesOf> = {
    networkname: NETWORK,
    myname,
    origsubj: message?.subject,
    membermail: member ? member.email : message?.fromaddr,
    memberid,
    membername: person?.displayname || memberid,
  }
  // A key that is absent leaves its variable in the text as written, while a key with an undefined
  // value makes it disappear. So without a group "$groupname" stays, but a group without a url
  // turns "$groupurl" into nothing.
  if (group) {
    Object.assign(values, {
      groupnonetwork: group.namedisplay?.replace(new RegExp(NETWORK, 'gi'), ''),
      groupname: group.namedisplay,
      owneremail: group.modsemail,
      volunteersemail: group.modsemail,
      volunteeremail: group.modsemail,
      groupemail: group.groupemail,
      groupurl: group.url,
      nummembers: group.membercount,
      nummods: group.modcount,
      repostoffer: group.settings?.reposts?.offer,
      repostwanted: group.settings?.reposts?.wanted,
    })
  }
  if (member) values.memberreason = member.joincomment
  if (person && 'joined' in person && person.joined) values.membersubdate = mediumDate(person.joined)
  if (message?.duplicates) values.duplicatemessages = lines(message.duplicates)

  const history = person?.messagehistory
  if (history) {
    const recent = history.filter(({ daysago }) => daysago < RECENT_DAYS)
    values.recentmsg = lines(dated(recent))
    values.numrecentmsg = recent.length
    // The keys are in lower case because names of this kind are converted to lower case before
    // they are looked up.
    for (const type of POST_TYPES) {
      const ofType = dated(history.filter((entry) => entry.type === type)).filter(
        ({ date }) => dayjs().diff(date, 'day') < RECENT_DAYS,
      )
      values[`recent${type.toLowerCase()}`] = lines(ofType)
      values[`numrecent${type.toLowerCase()}`] = ofType.length
    }
  }
  return values
}

/** Fills in the variables, all in one pass: a name or a subject that looks like one is never read as one. */
function substitutionStrings(text: string, occasion: Occasion): string {
  const values = valuesOf(occasion)
  // Longer names come first, because the expression takes the first alternative that fits: a name
  // that begins another would otherwise win over it.
  const names = Object.keys(values).sort((a, b) => b.length - a.length)
  // The replacement is a function, so a "$" inside a value is inserted literally and not read as a
  // replacement pattern.
  return text.replace(new RegExp(`\\$(${names.join('|')})`, 'gi'), (written, name: string) => {
    // The search ignores case, but the lookup doesn't: "$NumRecentOffer" becomes "numrecentoffer"
    // and is found, while "$GROUPNAME" has no key and is put back unchanged.
    const key = ANY_CASE.test(name) ? name.toLowerCase() : name
    return key in values ? String(values[key] ?? '') : written
  })
}

/** "OFFER: BIG SOFA (Leeds)" becomes "OFFER: big sofa (Leeds)". */
function lowerCaseItem(subject: string): string {
  // A subject that doesn't match the pattern leaves the item undefined, and is then put in lower
  // case as a whole.
  const [, type, item, place] = subject.match(SUBJECT_REGEX) ?? []
  return item ? `${type}: ${item.trim().toLowerCase()} (${place})` : subject.trim().toLowerCase()
}

/**
 * A post without text is left alone entirely, its subject and item name included.
 */
const correctsCase = ({ stdmsg, message }: Occasion) =>
  stdmsg.edittext === 'Correct Case' && !!(message ? message.textbody : true)

/**
 * With "Rejected" as the prefix, an answer to a post starts with "Rejected: ". An edit takes the
 * prefix exactly as it is, or none, and a letter to a member has no post's subject to follow it.
 */
function prefixOf(occasion: Occasion): string {
  const { subjpref } = occasion.stdmsg
  if (!occasion.message) return subjpref || 'Re:'
  if (isEdit(occasion)) return subjpref ?? ''
  return `${subjpref || 'Re'}: `
}

export function composeSubject(occasion: Occasion): string {
  const { stdmsg, message } = occasion
  const ofPost = message && (correctsCase(occasion) ? lowerCaseItem(message.subject) : message.subject)
  const subject = prefixOf(occasion) + (ofPost ?? '') + (stdmsg.subjsuff ?? '')
  return twem(substitutionStrings(subject, occasion)).trim()
}

export function composeBody(occasion: Occasion): string {
  const { stdmsg, message, member } = occasion
  const standard = stdmsg.body?.trim() ?? ''
  let text = standard
  // With neither a post's text nor a member, the standard text is used alone and its case isn't
  // corrected.
  if (message?.textbody || member) {
    const original = message?.textbody ?? ''
    // "\r\n" is tried first so that it counts as one line break: "a\r\nb" becomes "> a\n> b".
    const quoted = isEdit(occasion) || !original ? original : `> ${original.replace(/\r\n|\r|\n/g, '\n> ')}`
    const parts = stdmsg.insert === 'Top' ? [standard, quoted] : [quoted, standard]
    text = parts.filter(Boolean).join('\n\n')
    // This comes before the variables are filled in, so that names keep their capitals.
    if (correctsCase(occasion)) text = correctCase(text)
  }
  return twem(substitutionStrings(text, occasion)).trim()
}

/** The item's name as an edit with a standard message starts from it. */
export function composeItem(occasion: Occasion): string {
  const name = twem(occasion.message?.item?.name ?? '')
  return correctsCase(occasion) ? name.toLowerCase() : name
}

/**
 * The words are searched for in text without spaces or capitals, so they must have neither. The
 * order matters, as a later entry overrides an earlier one.
 */
const OUTDATED: [string, string][] = [
  ['yahoo', 'Yahoo Groups is no longer supported, so any mention of it is probably out of date.'],
  ['crossquill', 'Crossquill is old and any mention of it is probably not valid any more.'],
  [
    'notewright',
    `The Notewright is no longer a separate tool; please just refer people to ${settings.memberSite}.`,
  ],
  ['cafe', 'The ZizuVivo area of the site is the place for cafe-type requests now.'],
  ['newsfeed', 'Newsfeed is now called ZizuVivo.'],
  [
    'trovanadirect',
    `Trovana Direct is no longer an active term; we just talk about "our website" or "${settings.memberSite}" now.`,
  ],
  [
    `www.${settings.shortLinkHost}`,
    `www.${settings.shortLinkHost} should just be ${settings.shortLinkHost} - it won't work with the www.`,
  ],
  ['http://', "It's better to use https:// links rather than http:// links."],
]

/** Warns of words that are out of date, however they are spaced. The last one found counts. */
export function warningOf(body: string): string | undefined {
  const text = body.replace(/\s/g, '').toLowerCase().replaceAll('@yahoo', '')
  return OUTDATED.findLast(([words]) => text.includes(words))?.[1]
}
