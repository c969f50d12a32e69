import type { HeatPoint } from '@/records/statistics'

/** A place on the flat world map, from 0 to 1 in each direction. */
interface ProjectedPoint {
  x: number
  y: number
  count: number
}

/** The part of the world map that is in view. All in pixels. */
interface View {
  left: number
  top: number
  width: number
  height: number
  worldSize: number
}

/** The Mercator projection, done once so that a move of the map only has to multiply. */
export const project = (points: HeatPoint[]): ProjectedPoint[] =>
  points.map(({ lat, lng, count }) => ({
    x: 0.5 + lng / 360,
    y: 0.5 - Math.atanh(Math.sin((lat * Math.PI) / 180)) / (2 * Math.PI),
    count: Number(count),
  }))

/**
 * What to draw: the gifts in view, gathered into cells of a grid so that the work of drawing doesn't grow with
 * their number. A spot's weight is in proportion to its gifts, and 1 for the busiest.
 */
export function weightedSpots(points: ProjectedPoint[], view: View, cellSize: number) {
  const { left, top, width, height, worldSize } = view
  const columns = Math.ceil(width / cellSize)
  const cells = Array.from({ length: columns * Math.ceil(height / cellSize) }, () => ({
    x: 0,
    y: 0,
    count: 0,
  }))
  let busiest = 0

  for (const point of points) {
    const x = point.x * worldSize - left
    const y = point.y * worldSize - top
    const inView = x >= 0 && x < width && y >= 0 && y < height
    const cell = inView && cells[Math.floor(y / cellSize) * columns + Math.floor(x / cellSize)]
    if (!cell) continue
    cell.x += x * point.count
    cell.y += y * point.count
    cell.count += point.count
    busiest = Math.max(busiest, cell.count)
  }

  return cells
    .filter(({ count }) => count > 0)
    .map(({ x, y, count }): [x: number, y: number, weight: number] => [x / count, y / count, count / busiest])
}
