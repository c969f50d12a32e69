import { explain, isRefusal } from '@/api/errors'
import type { User } from '@/records/user'
import type { BankDonation } from './parseBankList'

const CONCURRENT_LOOKUPS = 4

type Donor = Pick<User, 'id' | 'emails'>

interface Lookup {
  user?: Donor
  failure?: unknown
}

function rowError({ userid, email, row }: BankDonation, { user, failure }: Lookup) {
  if (failure && !isRefusal(failure))
    return `Couldn't check user ID ${userid} on row ${row}.  ${explain(failure)}`
  if (!user?.id) return `User ID ${userid} on row ${row} not found in the system.  Unsubscribed or merged?`
  if (!user.emails?.some((entry) => entry.email === email)) {
    return `Email ${email} on row ${row} not found in the emails for user ID ${userid}.  Perhaps this is the wrong user ID, or the email has been removed?`
  }
}

/** Checks each row against the member that it names, and resolves to the error of the first row that fails. */
export async function findDonorError(
  donations: BankDonation[],
  fetchUser: (id: number) => Promise<Donor | undefined>,
) {
  const userids = [...new Set(donations.map(({ userid }) => userid))]
  const lookups = new Map<number, Promise<Lookup>>()

  /** Starts the look-up of a member, and those of the next few. */
  function lookUp(userid: number) {
    const position = userids.indexOf(userid)
    for (const id of userids.slice(position, position + CONCURRENT_LOOKUPS)) {
      if (lookups.has(id)) continue
      lookups.set(
        id,
        fetchUser(id).then(
          (user) => ({ user }),
          (failure) => ({ failure }),
        ),
      )
    }
    return lookups.get(userid)!
  }

  for (const donation of donations) {
    const error = rowError(donation, await lookUp(donation.userid))
    if (error) return error
  }
}
