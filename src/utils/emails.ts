import type { UserEmail } from '@/records/user'

/** Somebody's real address; those on the network's own domain only forward mail. */
export function ownEmail(emails?: UserEmail[] | null): string | undefined {
  const own = (emails ?? []).filter(({ email, ourdomain }) => email && !ourdomain)
  return (own.findLast(({ preferred }) => preferred) ?? own[0])?.email
}
