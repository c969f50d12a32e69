import type { Me, UserEmail } from '@/records/user'

/** Somebody's real address; those on the network's own domain only forward mail. */
export function ownEmail(emails?: UserEmail[] | null): string | undefined {
  const own = (emails ?? []).filter(({ email, ourdomain }) => email && !ourdomain)
  return (own.findLast(({ preferred }) => preferred) ?? own[0])?.email
}

/** The link that writes to an address. The encoded characters would let an address add fields, such as `bcc`. */
export const mailto = (address: string) => `mailto:${address.replace(/[?&#%]/g, encodeURIComponent)}`

/** The address to which a link writes; nothing for any other kind of link. */
export const addresseeOf = (link: string) =>
  /^mailto:([^?]*)/.exec(link)?.[1]?.replace(/%(3F|26|23|25)/g, decodeURIComponent)

const normalised = (address?: string | null) => address?.trim().toLowerCase()

/** Whether an email address is one of somebody's own. */
export const ownsAddress = (me: Pick<Me, 'email' | 'emails'>, address: string) =>
  [me, ...(me.emails ?? [])].some(({ email }) => normalised(email) === normalised(address))
