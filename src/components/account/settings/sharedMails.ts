import type { MyGroup } from '@/records/group'
import type { MailSettings } from '@/api/MembershipsAPI'

const MAILS = ['emailfrequency', 'eventsallowed', 'volunteeringallowed'] as const

/** What all communities may mail, or nothing where they differ. Communities without settings don't count. */
export function sharedMails(communities: Pick<MyGroup, 'mysettings'>[]): MailSettings | undefined {
  const [first = {}, ...others] = communities.map(({ mysettings }) => mysettings).filter((one) => !!one)
  return others.every((other) => MAILS.every((name) => other[name] === first[name])) ? first : undefined
}
