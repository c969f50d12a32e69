import type { Message, Taker } from '@/records/message'
import { takerId } from '@/utils/posts'

export const quantityOf = (message: Message) => message.availableinitially || 1

export const itemsLeft = (message: Message, takers: Taker[]) =>
  Math.max(0, quantityOf(message) - takers.reduce((sum, { count }) => sum + count, 0))

/** A copy of the saved takers, with the suggested one added while something is left for them. */
export function initialTakers(message: Message, suggested?: Taker): Taker[] {
  const takers = (message.by ?? []).filter(({ count }) => count > 0).map((taker) => ({ ...taker }))
  const isNew = suggested && !takers.some((taker) => takerId(taker) === takerId(suggested))
  return isNew && itemsLeft(message, takers) ? [...takers, { ...suggested }] : takers
}

/** The counts to send. Lowered ones come first, because the server refuses a total above the quantity. */
export function changedCounts(before: Taker[], takers: Taker[]) {
  const saved = new Map(before.map((taker) => [takerId(taker), taker.count]))
  const counts = new Map([...saved.keys()].map((userid) => [userid, 0]))
  for (const taker of takers) counts.set(takerId(taker), taker.count)
  const changes = [...counts].map(([userid, count]) => ({ userid, count }))
  return [
    ...changes.filter(({ userid, count }) => count < (saved.get(userid) ?? 0)),
    ...changes.filter(({ userid, count }) => count > (saved.get(userid) ?? 0)),
  ]
}
