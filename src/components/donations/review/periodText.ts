/*
 * Puts a declaration's period into words by building a text for each of five periods and picking
 * one by key.
 */
import type { GiftAid } from '@/records/donation'
import { dateonly } from '@/utils/dates'

/** What a declaration covers, in a reviewer's words. */
export function periodText({ period, timestamp }: Pick<GiftAid, 'period' | 'timestamp'>): string | undefined {
  const date = dateonly(timestamp)
  // A period that is none of these keys gives undefined, hence the return type.
  return {
    Declined: 'Gift Aid declined',
    Since: `Gift Aid consent for all since ${date}`,
    This: `Gift Aid consent for only ${date}`,
    Future: `Gift Aid consent for all future from ${date}`,
    Past4YearsAndFuture: `Gift Aid consent for four years before ${date} and all future.`,
  }[period]
}
