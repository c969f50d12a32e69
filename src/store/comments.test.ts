/*
 * Answers two requests for notes in reverse order, with the list cleared between their starts, and
 * checks which notes and context remain.
 */
import { expect, it } from 'vitest'
import type { CommentAPI } from '@/api/CommentAPI'
import type { Comment } from '@/records/comment'
import { useCommentsStore } from './comments'
import { useFakeApi } from '@/testing/stores'

const note = (id: number, date: string) => ({ id, date }) as Comment

it('shows the newest notes first, and drops a page that comes after the list was cleared', async () => {
  // Resolvers in the order of the calls: index 0 belongs to the request made before `clear`, index
  // 1 to the one after it.
  const answers: ((page: Awaited<ReturnType<CommentAPI['fetch']>>) => void)[] = []
  useFakeApi({ comment: { fetch: () => new Promise((resolve) => answers.push(resolve)) } })
  const answer = (index: number, comments: Comment[], next: number) =>
    answers[index]!({ ret: 0, status: 'Success', comments, context: { next } })
  const store = useCommentsStore()

  const late = store.fetch({ groupid: 1 })
  store.clear()
  const fetched = store.fetch({ groupid: null })
  answer(1, [note(1, '2024-01-05T10:00:00Z'), note(2, '2024-03-05T10:00:00Z')], 2)
  answer(0, [note(3, '2024-02-05T10:00:00Z')], 1)
  await Promise.all([late, fetched])

  // By date, note 3 would stand between the others, as [2, 3, 1], if the late page were kept.
  expect(store.sortedList.map(({ id }) => id)).toEqual([2, 1])
  expect(store.getContext).toEqual({ next: 2 })
})
