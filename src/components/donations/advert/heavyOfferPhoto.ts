import type { Message } from '@/records/message'

const HEAVY_KG = 10

const isHeavyOffer = ({ type, outcomes, item }: Message) =>
  type === 'Offer' && !outcomes?.length && (item?.approxweight ?? 0) > HEAVY_KG

/** The photo of the first heavy item that is still on offer. */
export const heavyOfferPhoto = (posts: Message[]) =>
  posts.find((post) => isHeavyOffer(post) && post.attachments?.length)?.attachments?.[0]?.path
