/*
 * Keeps the sandbox's donations and hands out one member's without saying whose they are.
 */
import type { Donation } from '../../src/records/donation'
import { ago, Table } from './network'

/**
 * Dates are given as ages, such as 90 days, so the list doesn't grow old with the calendar.
 */
export const donations = new Table<Donation & { userid: number }>(() => [
  { id: 1, userid: 9, GrossAmount: 5, timestamp: ago({ days: 200 }), source: 'PayPal' },
  { id: 2, userid: 9, GrossAmount: 12.5, timestamp: ago({ days: 90 }), source: 'PayPalGivingFund' },
  { id: 3, userid: 25, GrossAmount: 3, timestamp: ago({ days: 70 }), source: 'eBay' },
  { id: 4, userid: 14, GrossAmount: 5, timestamp: ago({ days: 200 }), source: 'Stripe' },
  { id: 5, userid: 14, GrossAmount: 12.5, timestamp: ago({ days: 90 }), source: 'PayPalGivingFund' },
])

/**
 * Destructuring drops userid, the table's own addition to Donation; somebody who gave nothing gets
 * an empty list.
 */
export const donationsOf = (id: number): Donation[] =>
  donations.where(({ userid }) => userid === id).map(({ userid, ...donation }) => donation)
