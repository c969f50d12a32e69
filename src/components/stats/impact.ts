import type { Figure } from '@/records/statistics'
import { totalOf } from './figures'

// WRAP's figures for the benefit of reuse, for each tonne.
const POUNDS = 711
const TONNES_OF_CO2 = 0.51

/** What reuse has achieved, from the weight of the items in kilograms. */
export const impactOf = (weights: Figure[]) => impactOfKilograms(totalOf(weights))

export function impactOfKilograms(kilograms: number) {
  const totalWeight = kilograms / 1000
  return { totalWeight, totalBenefit: totalWeight * POUNDS, totalCO2: totalWeight * TONNES_OF_CO2 }
}

/** Figures as people read them: tenths matter only for small ones. */
export const rounded = (value: number) =>
  (value < 100 ? Math.round(value * 10) / 10 : Math.round(value)).toLocaleString()
