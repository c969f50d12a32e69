/** What waits for a moderator, by queue. A queue that is absent is empty. */
export interface Work {
  pending?: number
  pendingother?: number
  editreview?: number
  spammembers?: number
  chatreview?: number
  chatreviewother?: number
  relatedmembers?: number
  stories?: number
  newsletterstories?: number
  giftaid?: number
  happiness?: number
  pendingevents?: number
  pendingvolunteering?: number
  socialactions?: number
  popularposts?: number
  pendingadmins?: number
  spammerpendingadd?: number
  spammerpendingremove?: number
  total?: number
}

export type WorkCounter = keyof Work
