import type { Group } from '@/records/group'
import type { Point } from '@/utils/areas'
import { readShape, type Shape } from '@/utils/readShape'

/** A community's core area (CGA) or default posting area (DPA). */
export interface GroupArea {
  kind: 'CGA' | 'DPA'
  name: string
  wkt: string
  shape: Shape
}

/** The readable areas of one kind, of the communities that are shown on maps. */
export function groupAreas(groups: Group[], kind: GroupArea['kind']): GroupArea[] {
  return groups.flatMap(({ onmap, nameshort, polyofficial, poly }) => {
    const wkt = kind === 'CGA' ? polyofficial : poly
    const shape = onmap && readShape(wkt)
    return wkt && shape ? [{ kind, name: `${nameshort} ${kind}`, wkt, shape }] : []
  })
}

/** The mean of the corners. An area with holes or in several parts has no label. */
export function labelPosition(shape: Shape): Point | undefined {
  if (shape.type !== 'Polygon' || shape.coordinates.length !== 1) return undefined
  const ring = shape.coordinates[0]!
  const mean = (axis: 0 | 1) => ring.reduce((sum, position) => sum + position[axis]!, 0) / ring.length
  return { lat: mean(1), lng: mean(0) }
}
