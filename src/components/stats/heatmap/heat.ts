import type { HeatPoint } from '@/records/statistics'

/** Places on the flat world map, from 0 to 1 in each direction. Typed arrays save making an object for each. */
type Projected = Record<'xs' | 'ys' | 'counts', Float64Array>

/** The part of the world map that is in view. All in pixels. */
interface View {
  left: number
  top: number
  width: number
  height: number
  worldSize: number
}

/** The Mercator projection, done once so that a move of the map only has to multiply. */
export function project(points: HeatPoint[]): Projected {
  const xs = new Float64Array(points.length)
  const ys = new Float64Array(points.length)
  const counts = new Float64Array(points.length)
  points.forEach(({ lat, lng, count }, index) => {
    xs[index] = 0.5 + lng / 360
    ys[index] = 0.5 - Math.atanh(Math.sin((lat * Math.PI) / 180)) / (2 * Math.PI)
    counts[index] = count
  })
  return { xs, ys, counts }
}

/**
 * What to draw: the gifts in view, gathered into cells of a grid so that the work of drawing doesn't grow with
 * their number. A spot's weight is in proportion to its gifts, and 1 for the busiest.
 */
export function weightedSpots({ xs, ys, counts }: Projected, view: View, cellSize: number) {
  const { left, top, width, height, worldSize } = view
  const columns = Math.ceil(width / cellSize)
  const cells = Array.from({ length: columns * Math.ceil(height / cellSize) }, () => ({
    x: 0,
    y: 0,
    count: 0,
  }))
  let busiest = 0

  for (let index = 0; index < counts.length; index++) {
    const count = counts[index] ?? 0
    const x = (xs[index] ?? 0) * worldSize - left
    const y = (ys[index] ?? 0) * worldSize - top
    const inView = x >= 0 && x < width && y >= 0 && y < height
    const cell = inView && cells[Math.floor(y / cellSize) * columns + Math.floor(x / cellSize)]
    if (!cell) continue
    cell.x += x * count
    cell.y += y * count
    cell.count += count
    busiest = Math.max(busiest, cell.count)
  }

  return cells
    .filter(({ count }) => count > 0)
    .map(({ x, y, count }): [x: number, y: number, weight: number] => [x / count, y / count, count / busiest])
}
