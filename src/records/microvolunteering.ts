/*
 * Types the small tasks given to members, the answers sent back and the record that moderators
 * get. Task is a union told apart by `type`, which decides the payload that comes with it.
 * TaskAnswer has no such tag: its variants differ in the id fields they carry, such as `msgid` or
 * `photoid`.
 */
import type { Stored, Time } from './common'
import type { TrustLevel } from './user'

export type TaskType = 'CheckMessage' | 'SearchTerm' | 'PhotoRotate' | 'Facebook'

export interface TaskTerm {
  id: number
  term: string
}

export interface TaskPhoto {
  id: number
  path: string
}

/** Something small that a member is asked to do. */
export type Task =
  | { type: 'CheckMessage'; msgid: number }
  | { type: 'SearchTerm'; terms: TaskTerm[] }
  | { type: 'PhotoRotate'; photos: TaskPhoto[] }
  | { type: 'Facebook'; facebook: { id: number; postid: string } }

/**
 * Needed in an answer only when a post is rejected, together with `comments`; an approval has
 * neither. Verdict in message.ts lists the same two values itself.
 */
export type PostProblem = 'CouldBeBetter' | 'ShouldntBeHere'

/** The member's answer. */
export type TaskAnswer =
  | { msgid: number; response: 'Approve' }
  | { msgid: number; response: 'Reject'; comments: string; msgcategory: PostProblem }
  | { searchterm1: number; searchterm2: number }
  | { facebook: number; response: 'Approve' | 'Reject' }
  | { photoid: number; response: 'Approve' | 'Reject'; deg: number }

/** An answer as moderators see it. */
export interface MicroVolunteering extends Stored {
  id: number
  timestamp: Time
  userid: number
  user?: { id: number; displayname: string; trustlevel?: TrustLevel | null }
  /**
   * Optional, as an answer about search terms carries two terms and no response.
   */
  result?: 'Approve' | 'Reject'
  msgcategory?: PostProblem | null
  comments?: string | null
  message?: { id: number; subject: string }
  rotatedimage?: { msgid: number; thumb: string }
  item1?: { name: string }
  item2?: { name: string }
  /** Whether the other volunteers thought the same. */
  score_positive?: number
  score_negative?: number
}
