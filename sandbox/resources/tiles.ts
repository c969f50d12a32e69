import { TOWNS } from '../data/towns'
import { serve } from '../server/server'

// An invented street map. Each level lays a grid over the world, with cells as large as the tiles of that
// zoom, and moves its junctions by a hash of their place. So every tile and zoom draws the same streets.

const SIZE = 256
const LEVELS = [18, 16, 14, 12, 10, 8, 6, 4, 2]
/** Cells that are more zooms away than this are too small to draw. */
const FINEST = 3
const RIVER_LEVELS = [12, 6]
/** Closer in, the streets go on everywhere, so that any place has a map. */
const LAST_ZOOM_WITH_SEA = 7

type Cell = [level: number, column: number, row: number]

interface Tile {
  zoom: number
  x: number
  y: number
}

/** A number from 0 to 1 that depends only on its arguments. */
function noise(...seeds: number[]) {
  let hash = 0x811c9dc5
  for (const seed of seeds) {
    hash = Math.imul(hash ^ seed, 0x85ebca6b)
    hash ^= hash >>> 15
  }
  return (Math.imul(hash, 0xc2b2ae35) >>> 0) / 2 ** 32
}

const cellSize = (tile: Tile, level: number) => SIZE * 2 ** (tile.zoom - level)

/** The cells of a level whose drawing can reach into the tile. */
function cellsNear(tile: Tile, level: number): Cell[] {
  const scale = 2 ** (level - tile.zoom)
  const span = (start: number) => {
    const first = Math.floor(start * scale) - 2
    return Array.from({ length: Math.ceil((start + 1) * scale) + 1 - first }, (_, n) => first + n)
  }
  return span(tile.x).flatMap((column) => span(tile.y).map((row): Cell => [level, column, row]))
}

/** A spot near the given grid position, in the tile's pixels. Each `salt` gives another. */
function spot(tile: Tile, [level, column, row]: Cell, salt = 0, east = 0, south = 0) {
  const size = cellSize(tile, level)
  const shift = (axis: number) => (noise(level, column, row, salt, axis) - 0.5) * 0.5
  const x = (column + east + shift(0)) * size - tile.x * SIZE
  const y = (row + south + shift(1)) * size - tile.y * SIZE
  return `${Math.round(x)} ${Math.round(y)}`
}

function streets(tile: Tile, level: number) {
  const path = cellsNear(tile, level).map((cell) => {
    const [, column, row] = cell
    const start = `M${spot(tile, cell)}L`
    const east = noise(...cell, 1) < 0.8 ? start + spot(tile, [level, column + 1, row]) : ''
    const south = noise(...cell, 2) < 0.8 ? start + spot(tile, [level, column, row + 1]) : ''
    return east + south
  })
  const depth = tile.zoom - level
  const width = Math.min(1 + (depth + FINEST) * 0.9, 9)
  const line = (colour: string, extra: number) =>
    `<path d="${path.join('')}" stroke="${colour}" stroke-width="${width + extra}"/>`
  if (depth < -1) return line('#fff', 0.3)
  return line('#dfdacd', 1.6) + line(depth > 0 ? '#fcf1cf' : '#fff', 0)
}

/** Parks and woods fill some blocks, and fade as the view closes in on them. */
function parks(tile: Tile, level: number) {
  const opacity = Math.min(1, 1 - (tile.zoom - level + 1) * 0.3)
  if (opacity <= 0) return ''
  const blocks = cellsNear(tile, level)
    .filter((cell) => noise(...cell, 3) < 0.09)
    .map(([, x, y]) => {
      const corner = (east: number, south: number) => spot(tile, [level, x + east, y + south])
      return `M${corner(0, 0)}L${corner(1, 0)} ${corner(1, 1)} ${corner(0, 1)}z`
    })
  return `<path d="${blocks.join('')}" fill="#d6e6c8" opacity="${opacity}"/>`
}

/** A river winds from west to east along every third row. */
function rivers(tile: Tile, level: number) {
  const bends = cellsNear(tile, level)
    .filter(([, , row]) => row % 3 === 0)
    .map((cell) => {
      const next: Cell = [level, cell[1] + 1, cell[2]]
      return `M${spot(tile, cell, 4, 0, 0.5)}C${spot(tile, cell, 4, 0.4, 0.5)} ${spot(tile, next, 4, -0.4, 0.5)} ${spot(tile, next, 4, 0, 0.5)}`
    })
  const width = Math.min(1.5 * 1.5 ** (tile.zoom - level + FINEST), 28)
  return `<path d="${bends.join('')}" stroke="#c3dcea" stroke-width="${width}"/>`
}

/** The shore of an island that holds all the towns: northwards along the west, and back along the east. */
function shoreOfTowns() {
  const rows = Array.from({ length: 45 }, (_, n) => 49.5 + n * 0.18).flatMap((lat) => {
    const reaches = TOWNS.filter((town) => Math.abs(town.lat - lat) < 0.35).map((town) => ({
      lng: town.lng,
      margin: 0.6 - Math.abs(town.lat - lat),
    }))
    if (!reaches.length) return []
    const west = Math.min(...reaches.map(({ lng, margin }) => lng - margin))
    const east = Math.max(...reaches.map(({ lng, margin }) => lng + margin))
    return { lat, west, east }
  })
  return [
    ...rows.map(({ lat, west }) => ({ lat, lng: west })),
    ...rows.toReversed().map(({ lat, east }) => ({ lat, lng: east })),
  ]
}

const SHORE = shoreOfTowns()

function sea({ zoom, x, y }: Tile) {
  const corners = SHORE.map(({ lat, lng }) => {
    const east = (lng + 180) / 360
    const south = 0.5 - Math.asinh(Math.tan((lat * Math.PI) / 180)) / (2 * Math.PI)
    return `${Math.round((east * 2 ** zoom - x) * SIZE)} ${Math.round((south * 2 ** zoom - y) * SIZE)}`
  })
  return `<path d="M0 0h${SIZE}v${SIZE}H0zM${corners.join('L')}z" fill="#c3dcea" fill-rule="evenodd"/>`
}

function draw(tile: Tile) {
  const levels = LEVELS.filter((level) => level <= tile.zoom + FINEST)
  return [
    ...levels.map((level) => parks(tile, level)),
    ...RIVER_LEVELS.filter((level) => level <= tile.zoom + 1).map((level) => rivers(tile, level)),
    ...levels.map((level) => streets(tile, level)),
    tile.zoom <= LAST_ZOOM_WITH_SEA ? sea(tile) : '',
  ].join('')
}

serve('/tile/', (path) => {
  const match = path.match(/^(1?\d)\/(\d{1,6})\/(\d{1,6})\.png$/)
  if (!match) return undefined
  const content = draw({ zoom: Number(match[1]), x: Number(match[2]), y: Number(match[3]) })
  return {
    type: 'image/svg+xml',
    body: `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" fill="none" stroke-linecap="round"><rect width="100%" height="100%" fill="#f1efe7"/>${content}</svg>`,
  }
})
