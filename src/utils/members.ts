import type { Member, ModeratedUser, PostingStatus } from '@/records/member'
import type { TrustLevel, User } from '@/records/user'
import { dayjs } from './dates'
import { ownEmail } from './emails'
import { hasModeratorRole } from './hasModeratorRole'
import { settings } from './settings'

const HALF_A_YEAR_DAYS = 365 / 2
const NEW_DAYS = 31
const NAME_LENGTH = 32

export const POSTING_STATUSES: { value: PostingStatus; text: string }[] = [
  { value: 'MODERATED', text: 'Moderated' },
  { value: 'DEFAULT', text: 'Group Settings' },
  { value: 'PROHIBITED', text: "Can't Post" },
]

export const TRUST_LEVELS: { value: TrustLevel | null; text: string }[] = [
  { value: null, text: 'Volunteering - not asked' },
  { value: 'Basic', text: 'Volunteering - basic' },
  { value: 'Moderate', text: 'Volunteering - moderate' },
  { value: 'Advanced', text: 'Volunteering - advanced' },
  { value: 'Declined', text: 'Volunteering - declined' },
  { value: 'Excluded', text: 'Volunteering - disabled' },
]

/** Whom a record is about: entries of lists have an id of their own. */
export const userIdOf = (user: ModeratedUser | Member): number => ('userid' in user && user.userid) || user.id

/** Somebody with their own id, also from a list of members, where each entry has another. */
export const personOf = (user: ModeratedUser | Member): ModeratedUser => ({ ...user, id: userIdOf(user) })

/** What somebody is called in a label. Those without a name go by their number. */
export const nameOf = (user?: { id?: number; userid?: number; displayname?: string | null }) =>
  user?.displayname || `#${user?.userid ?? user?.id}`

export const emailOf = (user: Pick<User, 'email' | 'emails'>) => user.email || ownEmail(user.emails)

/** Any member can set `showmod`, so the system role counts too where the record has it. */
export const isShownAsVolunteer = (user?: Pick<User, 'settings' | 'systemrole'>) =>
  !!user?.settings?.showmod && (!user.systemrole || hasModeratorRole(user))

/** The server sends no mails to members who have been away for this long. */
export const isInactive = (lastaccess: string) => dayjs().diff(lastaccess, 'day') >= HALF_A_YEAR_DAYS

export const isNewMembership = ({ added }: { added: string }) => dayjs().diff(added, 'day') < NEW_DAYS

/** Posters count as new for a day longer than the rows of memberships do. */
export const isNewPoster = ({ added }: { added: string }) => dayjs().diff(added, 'day') <= NEW_DAYS

export const shortGroupName = (name?: string | null) =>
  name && name.length > NAME_LENGTH ? `${name.slice(0, NAME_LENGTH)}...` : (name ?? '')

export const isTrashNothingMember = (user?: ModeratedUser) =>
  !!user?.emails?.some(({ email }) => email?.toLowerCase().includes(`@${settings.trashNothingDomain}`))

/** The address of the member search, in one community or in all of one's own. */
export const memberSearchPath = (term: string | number, groupid?: number | null) =>
  `/tendrix/members/approved/search/${groupid ? `${groupid}/` : ''}${encodeURIComponent(term)}`
