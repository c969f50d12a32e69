/** An offer to make one account of two that somebody seems to have. */
export interface MergeOffer {
  id: number
  user1: MergeAccount
  user2: MergeAccount
}

export interface MergeAccount {
  id: number
  name: string
  email?: string
  /** The ways in which they sign in there. */
  logins?: { type: string }[] | null
}
