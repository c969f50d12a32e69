import { settings } from '@/utils/settings'

const { providerSite, givingFundId } = settings

/** The charity's page in the payment provider's giving fund. */
export const givingFundPage = `${providerSite}/fundraiser/charity/${givingFundId}`

/** Signs in at the provider, and then makes the charity one's favourite. */
export const setFavouritePage = `${providerSite}/signin?returnUri=${encodeURIComponent(`${givingFundPage}?setPreferred=true`)}`
