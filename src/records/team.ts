import type { Flag, Picture } from './common'

/** A volunteer team of the network. Lists bring no more than `id` and `name`. */
export interface Team {
  id: number
  name: string
  description?: string
  email?: string | null
  wikiurl?: string | null
  active?: Flag
  members?: { id: number; displayname: string; profile?: Picture }[]
}
