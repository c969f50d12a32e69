import { useApi } from '@/api'
import type { NewDonation } from '@/api/DonationsAPI'
import { useMe } from '@/composables/useMe'
import { isoDay } from '@/utils/dates'

/**
 * Returns a function that counts the donations of a member that are recorded already with the same amount and day. The
 * server tells only Support volunteers; for others there are none.
 */
export function useRecordedDonations() {
  const api = useApi()
  const { supportOrAdmin } = useMe()

  return async function countRecorded({ userid, amount, date }: NewDonation) {
    if (!supportOrAdmin.value) return 0
    const found = await api.user.search({ search: String(userid) })
    const donations = found.find(({ id }) => id === userid)?.donations ?? []
    const isSame = ({ GrossAmount, timestamp }: (typeof donations)[number]) =>
      GrossAmount === amount && isoDay(timestamp) === date
    return donations.filter(isSame).length
  }
}
