import type { Figure } from '@/records/statistics'

// WRAP's figures for the benefit of reuse, for each tonne.
const POUNDS = 711
const TONNES_OF_CO2 = 0.51

/** What reuse has achieved, from the weight of the items in kilograms. */
export function impactOf(weights: Figure[]) {
  const totalWeight = weights.reduce((sum, { count }) => sum + Number(count), 0) / 1000
  return { totalWeight, totalBenefit: totalWeight * POUNDS, totalCO2: totalWeight * TONNES_OF_CO2 }
}

/** Figures as people read them: tenths matter only for small ones. */
export const rounded = (value: number) =>
  (value < 100 ? Math.round(value * 10) / 10 : Math.round(value)).toLocaleString()
