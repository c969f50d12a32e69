import type { DonationFigures } from '@/records/donation'

const ROUND_TO = 500
const STEPS = 10

/** The top of the scale: the target, or a little more than was raised once that is passed. */
function scaleTop({ target, raised }: DonationFigures) {
  if (raised <= target) return target
  // Multiplying by 1.1 would turn 300 into 330.00000000000006, which is labelled 331.
  const stretched = (raised * 11) / 10
  return stretched <= ROUND_TO ? stretched : Math.ceil(stretched / ROUND_TO) * ROUND_TO
}

/** The amounts at the ticks from the top down, and the share of the tube that is filled. */
export function thermometerScale(figures: DonationFigures) {
  const max = scaleTop(figures)
  return {
    ticks: Array.from({ length: STEPS + 1 }, (_, step) => Math.ceil((max * (STEPS - step)) / STEPS)),
    filled: max ? figures.raised / max : 0,
  }
}
