import type { Isochrone } from '@/records/isochrone'

type Choices = Pick<Isochrone, 'nickname' | 'transport' | 'minutes'>

const DEFAULT_MINUTES = 15

/** Tells how an area differs from the one that every member starts with. */
export function outlineColour({ nickname, transport, minutes }: Choices): string {
  if (nickname) return 'red'
  if (transport) return 'orange'
  return minutes === DEFAULT_MINUTES ? 'darkblue' : 'yellow'
}

export function describeChoices({ minutes, transport }: Choices): string {
  const position = Math.round((100 * (minutes - 5)) / 45)
  return `Slider at ${position}% by ${transport || 'default transport (drive)'}`
}
