interface Pixel {
  x: number
  y: number
}

/** Two badges, 46 pixels wide each, and a small gap. */
const BADGE_DISTANCE = 50
// Sideways and down first, because a map's controls lie along its top.
const ANGLES = [180, 0, 90, 135, 45, 150, 30, 120, 60, 210, -30, 240, -60, 270]
const SPOTS: Pixel[] = [0, 25, 50, 75].flatMap((distance) =>
  (distance ? ANGLES : [0]).map((degrees) => {
    const angle = (degrees * Math.PI) / 180
    return { x: distance * Math.cos(angle), y: distance * Math.sin(angle) }
  }),
)

/** How far a badge must move, in pixels, to cover none of the others; where all is full, to cover the least. */
export function freeSpot(others: Pixel[]): Pixel {
  const roomAt = (spot: Pixel) =>
    Math.min(BADGE_DISTANCE, ...others.map(({ x, y }) => Math.hypot(x - spot.x, y - spot.y)))
  return SPOTS.reduce((best, spot) => (roomAt(spot) > roomAt(best) ? spot : best))
}
