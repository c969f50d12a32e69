import type { UserEmail } from '@/records/user'

/** The address that somebody reads. Those of the network's own domain only pass mails on. */
export function ownEmail(emails: UserEmail[] = []): string | undefined {
  const own = emails.filter(({ email, ourdomain }) => email && !ourdomain)
  return (own.findLast(({ preferred }) => preferred) ?? own[0])?.email
}
