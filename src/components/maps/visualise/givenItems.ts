import type { GivenItem } from '@/records/activity'
import { boxAround, getDistance, growBox } from '@/utils/areas'

const REPLIES = ['Yes please!', "I'd love that!", 'Oooh, lovely!', 'May I collect?', 'Me please!', 'Perfect!']
const THANKS = ['Thanks!', 'Cheers!', 'Lovely!', 'So kind!', 'Ta very much!', 'Nice one!', 'Brilliant!']

const NEAR_METRES = 20_000
const MARGIN = 0.01

/** A member always says the same. */
export const replyOf = (userid: number) => REPLIES[userid % REPLIES.length]!
export const randomThanks = () => THANKS[Math.floor(Math.random() * THANKS.length)]!

export const giverOf = ({ fromlat, fromlng }: GivenItem) => ({ lat: fromlat, lng: fromlng })
export const takerOf = ({ tolat, tolng }: GivenItem) => ({ lat: tolat, lng: tolng })

/** The area that holds the giver, the taker and those other repliers who live near. */
export function itemBounds(item: GivenItem) {
  const giver = giverOf(item)
  const near = (item.others ?? []).filter((other) => getDistance(giver, other) < NEAR_METRES)
  return growBox(boxAround([giver, takerOf(item), ...near]), MARGIN)
}
