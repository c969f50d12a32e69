// The generated communities that fill the maps and the long lists.
const BEGINNINGS = `Kel Kings Kirk Lang Lax Lid Long Lud Mal Marl Med Mil Nether New Nor Oak Orms Pen Pick Rad
  Raven Red Rother Sal Sax Sel Shep Stan Stock Sud Tad Thorn Tiver Ux Wal Wen Whit Win Wood Yar Yox`.split(
  /\s+/,
)
const ENDINGS = 'ford bury ton wick field bridge ham worth stead by minster brook'.split(' ')

/** From south to north, each west and east. */
const REGIONS = [
  ['South West', 'South East'],
  ['Wales', 'London'],
  ['West Midlands', 'East'],
  ['North West', 'East Midlands'],
  ['Scotland', 'North East'],
]

const COUNT = 491
const ROWS = 24
const ASHCOMBE = { lat: 52.5, lng: -1.5 }

/** Between -1 and 1, and always the same for one seed. */
const noise = (seed: number) => (Math.sin(seed * 12.9898) * 43758.5453) % 1

/**
 * A point of a grid, moved at random. Those near Ashcombe move least, since other samples rely on their distance from
 * it. The land narrows and leans west towards the north.
 */
function placeOf(n: number) {
  const north = -2 + (n % ROWS) * 0.25
  const east = -3 + Math.floor(n / ROWS) * 0.27
  const spread = Math.min(0.55, Math.hypot(north, east) ** 2 * 0.2)
  const lat = ASHCOMBE.lat + north + noise(n + 1) * spread
  const lng = ASHCOMBE.lng + east * (1 - north * 0.13) - north ** 3 * 0.035 + noise(n + COUNT) * spread
  return { lat: Number(lat.toFixed(3)), lng: Number(lng.toFixed(3)) }
}

export const TOWNS = Array.from({ length: COUNT }, (_, n) => ({
  // The two lengths share no factor, so no name comes twice.
  name: `${BEGINNINGS[n % BEGINNINGS.length]}${ENDINGS[n % ENDINGS.length]}`,
  region: REGIONS[Math.floor((n % ROWS) / 5)]![n < 11 * ROWS ? 0 : 1],
  ...placeOf(n),
}))
