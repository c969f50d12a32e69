/*
 * Finds overlaps between areas, comparing each pair at most once. Bounding boxes are compared
 * first, and only pairs whose boxes overlap go on to the exact intersection and its minimum size.
 */
import { area } from '@turf/area'
import { feature, featureCollection } from '@turf/helpers'
import { intersect } from '@turf/intersect'
import type { BoundingBox } from '@/records/group'
import { boxAround } from '@/utils/areas'
import type { Shape } from '@/utils/readShape'

/** Smaller overlaps come from drawing a shared border twice. */
const MIN_SQUARE_METRES = 500

function boxAroundShape(shape: Shape) {
  // A polygon is a list of rings and a multipolygon a list of polygons, so the latter needs one
  // more level flattened to reach the corners.
  const corners = shape.type === 'Polygon' ? shape.coordinates.flat() : shape.coordinates.flat(2)
  return boxAround(corners.map(([lng, lat]) => ({ lat: lat!, lng: lng! })))
}

/**
 * Strict comparisons, so boxes that merely touch along an edge don't count.
 */
const boxesOverlap = (a: BoundingBox, b: BoundingBox) =>
  a.swlat < b.nelat && b.swlat < a.nelat && a.swlng < b.nelng && b.swlng < a.nelng

function overlapOf(one: Shape, other: Shape): Shape | undefined {
  try {
    const shared = intersect(featureCollection([feature(one), feature(other)]))
    return shared && area(shared) > MIN_SQUARE_METRES ? shared.geometry : undefined
  } catch (error) {
    // A pair that can't be intersected counts as not overlapping, so the other pairs are still
    // checked.
    console.log('Overlap check failed', error)
  }
}

/** For each shape, its overlap with the first of the later shapes that it overlaps. */
export function overlapsOf(shapes: Shape[]): Shape[] {
  const boxes = shapes.map(boxAroundShape)
  return shapes.flatMap((shape, i) => {
    for (let j = i + 1; j < shapes.length; j++) {
      const overlap = boxesOverlap(boxes[i]!, boxes[j]!) && overlapOf(shape, shapes[j]!)
      // Ends the search for this shape, so it adds at most one overlap. If the first of four
      // shapes covers the other three, which lie apart, the result has one entry, not three.
      if (overlap) return [overlap]
    }
    return []
  })
}
