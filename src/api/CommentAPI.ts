/*
 * Reads, adds, edits and deletes notes about members, all through `/comment`. An edit or a
 * deletion may go out a second time when its answer is lost, while a new note may not.
 */
import type { Comment, CommentLine } from '@/records/comment'
import type { Context } from '@/records/common'
import { BaseAPI } from './BaseAPI'
import { withList } from './payload'

export interface CommentQuery {
  /** None for all the moderator's groups. */
  groupid?: number | null
  context?: Context | null
}

export type NewComment = Partial<Record<CommentLine, string | null>> & {
  userid: number
  groupid: number | null
  flag: boolean
}

export class CommentAPI extends BaseAPI {
  async fetch(query: CommentQuery) {
    const answer = await this.$get<{ comments: Comment[]; context?: Context }>('/comment', query)
    return withList(answer, 'comments')
  }

  /**
   * A repeat could leave the same note twice, so a lost answer fails with `OutcomeUnknownError`.
   */
  async add(comment: NewComment) {
    return (await this.$postOnce<{ id: number }>('/comment', comment)).id
  }

  /** Sends the whole note back, as it was edited. */
  async save(comment: Comment) {
    await this.$put('/comment', comment)
  }

  async del(id: number) {
    await this.$del('/comment', { id })
  }
}
