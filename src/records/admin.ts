import type { Flag, Stored, Time } from './common'

/** An ADMIN: a mail from a group's volunteers to all of its members. */
export interface Admin extends Stored {
  id: number
  /** None on a suggested one, which every group gets a copy of. */
  groupid?: number | null
  subject: string
  text: string
  /** The caption of a big button in the mail, and where it leads. */
  ctatext?: string | null
  ctalink?: string | null
  created: Time
  createdby?: { id: number; displayname: string }
  /** It waits for a moderator's approval. */
  pending: Flag
  heldby?: number | null
  heldat?: Time | null
  /** When sending finished. */
  complete?: Time | null
  /** The suggested one that it was copied from. */
  parentid?: number | null
}
