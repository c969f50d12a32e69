import { expect, it, vi } from 'vitest'
import type { Message } from '@/records/message'
import { lost, showModerator } from '@/testing/screens'
import { useEditing } from './useEditing'

const photo = (id: number) => ({ id, path: `/${id}`, paththumb: `/${id}` })

const pending = { groupid: 1, collection: 'Pending' }
const post = {
  id: 101,
  type: 'Offer',
  subject: 'OFFER: Lamp (Town)',
  textbody: 'Works',
  groups: [pending],
  attachments: [photo(1)],
} as unknown as Message

/** `now` is where the post is by now. */
function edit({ save = vi.fn(), groupid = 2, now = pending } = {}) {
  const update = vi.fn()
  // Another photo has come in meanwhile.
  const groups = [now] as Message['groups']
  // Photo 2 is only in this copy, so a save that went by the card alone would lose it.
  const fetch = async () => ({ ...post, attachments: [photo(1), photo(2)], groups })
  let editing!: ReturnType<typeof useEditing>
  const host = {
    render: () => null,
    // `void` makes setup return nothing, so the host keeps its own render function.
    setup: () =>
      void (editing = useEditing(
        () => post,
        () => 1,
        () => {},
      )),
  }
  showModerator(
    host,
    {},
    { message: { fetch, save, update }, session: { fetch: async () => ({ ret: 0, status: '' }) } },
  )
  // Has to come first, as there is no draft to fill in before it.
  editing.start()
  Object.assign(editing.draft.value!, { textbody: 'Works well', uploads: [photo(9)], groupid })
  return { ...editing, sent: [save, update] }
}

it('saves all photos, those of the draft last, and then moves the post', async () => {
  const { draft, save, sent } = edit()
  expect(await save()).toBe(true)
  // Photo 1 was there from the start, 2 came in meanwhile and 9 is the upload.
  expect(sent[0]).toHaveBeenCalledWith(
    expect.objectContaining({ id: 101, textbody: 'Works well', attachments: [1, 2, 9] }),
  )
  expect(sent[1]).toHaveBeenCalledWith({ action: 'Move', id: 101, groupid: 2 })
  expect(draft.value).toBeUndefined()
})

it('leaves a post where a colleague has moved it, unless another community was chosen', async () => {
  const { save, sent } = edit({ groupid: 1, now: { ...pending, groupid: 3 } })
  await save()
  // Without a draft, save gives false. A true here therefore also shows that the first press left
  // the draft in place.
  expect(await save()).toBe(true)
  expect(sent[0]).toHaveBeenCalled()
  // The draft still names community 1, where the editing began, so being in 3 by now is no reason
  // to move the post back.
  expect(sent[1]).not.toHaveBeenCalled()
})

it('saves and moves a post that a colleague has approved only with the next press', async () => {
  const { save, sent } = edit({ now: { ...pending, collection: 'Approved' } })
  // The first press stops before anything is sent, and the second goes through with the same
  // draft.
  expect(await save()).toBe(false)
  expect(sent[0]).not.toHaveBeenCalled()
  expect(await save()).toBe(true)
  expect(sent[1]).toHaveBeenCalled()
})

it('keeps the draft when the save fails, and the post as it was all along', async () => {
  const { draft, save, cancel, sent } = edit({ save: vi.fn().mockRejectedValue(lost) })
  await expect(save()).rejects.toBe(lost)
  expect(draft.value).toMatchObject({ textbody: 'Works well', uploads: [photo(9)] })
  expect(sent[1]).not.toHaveBeenCalled()
  cancel()
  // The edits went into a copy, so dropping the draft leaves nothing to undo in the post.
  expect(post).toMatchObject({ textbody: 'Works', attachments: [photo(1)] })
})
