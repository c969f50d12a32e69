/*
 * Chooses the buttons of a member's card from a fixed table. `decisionsOn` picks them by the
 * spammer list first and by membership only for those who aren't on it; `buttonsOf` then adds
 * Ignore where the caller allows it and there is a suspicion.
 */
import type { Variant } from '@/components/modposts/stdmsgs/stdmsgs'
import type { Member } from '@/records/member'
import type { IconName } from '@/utils/icons'

export type MemberAction =
  | 'approve'
  | 'delete'
  | 'spamreport'
  | 'spamconfirm'
  | 'spamrequestremove'
  | 'spamremove'
  | 'spamwhitelist'
  | 'spamhold'
  | 'spamignore'
  | 'release'
  | 'leave'

interface Button {
  action: MemberAction
  label: string
  icon: IconName
  variant: Variant
}

/**
 * Reject and Remove share the action `spamremove` and differ only in their label. `satisfies`
 * checks each entry against `Button` but keeps its literal types.
 */
const BUTTONS = {
  mail: { action: 'leave', label: 'Mail', icon: 'envelope', variant: 'white' },
  confirm: { action: 'spamconfirm', label: 'Confirm add to spammer list', icon: 'check', variant: 'primary' },
  reject: { action: 'spamremove', label: 'Reject add to spammer list', icon: 'trash-alt', variant: 'danger' },
  remove: { action: 'spamremove', label: 'Remove from spammer list', icon: 'trash-alt', variant: 'danger' },
  dispute: {
    action: 'spamrequestremove',
    label: 'Request removal from spammer list',
    icon: 'times',
    variant: 'primary',
  },
  whitelist: { action: 'spamwhitelist', label: 'Whitelist', icon: 'check', variant: 'primary' },
  ignore: { action: 'spamignore', label: 'Ignore', icon: 'check', variant: 'primary' },
  hold: { action: 'spamhold', label: 'Hold', icon: 'pause', variant: 'warning' },
} as const satisfies Record<string, Button>

/**
 * Both conditions must hold for the same entry: somebody approved elsewhere but pending here is
 * not approved. Without `memberof` the answer is false.
 */
export const isApproved = ({ memberof, groupid }: Member) =>
  !!memberof?.some(({ id, collection }) => id === groupid && collection === 'Approved')

interface Buttons {
  main: Button[]
  secondary: Button[]
}

/** The fixed buttons of a member's card, by their place on the spammer list or in the community. */
export function buttonsOf(member: Member, isSpamAdmin: boolean, canIgnore = false): Buttons {
  const { main, secondary } = decisionsOn(member, isSpamAdmin)
  // Any entry on the list counts, even a whitelisting. A mere reason counts only for an approved
  // member.
  const isSuspect = member.spammer || (member.suspectreason && isApproved(member))
  if (!canIgnore || !isSuspect) return { main, secondary }
  const { ignore } = BUTTONS
  // Keeps the main row at two buttons at most. New arrays are built, so the lists from
  // `decisionsOn` stay as they are.
  return main.length < 2
    ? { main: [ignore, ...main], secondary }
    : { main, secondary: [ignore, ...secondary] }
}

function decisionsOn(member: Member, isSpamAdmin: boolean): Buttons {
  const { mail, confirm, reject, remove, dispute, whitelist, hold } = BUTTONS
  const only = (...main: Button[]) => ({ main, secondary: [] })
  const list = member.spammer?.collection

  if (!list) return isApproved(member) ? only(mail) : only()
  if (list === 'PendingAdd') {
    // Comes before the check for administrators, so a held report offers no decision to them
    // either.
    if (member.heldby) return only()
    return isSpamAdmin ? { main: [confirm, reject], secondary: [whitelist, hold] } : only(dispute)
  }
  // Here the member is on the list and no longer just reported. An administrator can remove any
  // such entry, others can only dispute a confirmed one; for `PendingRemove` or `Whitelisted` they
  // get no button.
  if (isSpamAdmin) return only(remove)
  return list === 'Spammer' ? only(dispute) : only()
}
