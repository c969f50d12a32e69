/*
 * Checks what is left in a news draft after sending, when its text or photo changes while the
 * upload or the request is still under way. A fake API takes the place of the server, and each
 * test alters the draft between the press and the end of the send.
 */
import { expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import { useNewsDraft, type DraftPhotoState } from './useNewsDraft'

const NONE = { choosing: false, uploading: false }
const UPLOADING = { choosing: true, uploading: true }
const uploaded = (id: number) => ({ ...NONE, uploaded: { id, paththumb: `/${id}.jpg` } })

function draftSentBy(send: () => Promise<number>) {
  useFakeApi({
    news: { send, fetch: async () => ({ id: 5, threadhead: 5, type: 'Message', added: '2024-03-04' }) },
  })
  // The draft is kept under the member's id, so somebody has to be signed in before it is created.
  useAuthStore().user = { id: 1, displayname: 'Mo' } as Me
  return createApp({}).runWithContext(() => useNewsDraft({ onSent: () => {} }))
}

it.each<[string, DraftPhotoState, DraftPhotoState]>([
  ['clears the photo that was sent', uploaded(1), NONE],
  ['keeps an upload that began during the send', { ...uploaded(1), ...UPLOADING }, UPLOADING],
  ['keeps a photo that was added during the send', uploaded(2), uploaded(2)],
])('%s', async (_, meanwhile, left) => {
  async function send() {
    // Runs in the middle of the request, after the id of photo 1 was read for it. Only a photo
    // with that id is cleared afterwards.
    draft.photo.value = meanwhile
    return 5
  }
  const draft = draftSentBy(send)
  draft.text.value = 'Whose cat is this?'
  draft.photo.value = uploaded(1)
  await draft.send()
  expect(draft.text.value).toBe('')
  expect(draft.photo.value).toEqual(left)
})

it.each([
  ['what the box said at the press', 'Here it is. Does anybody', 'Here it is.', ' Does anybody'],
  ['what was corrected meanwhile', 'There it is.', 'There it is.', ''],
])('sends %s, once the photo is uploaded', async (_, meanwhile, sent, left) => {
  const send = vi.fn(async () => 5)
  const draft = draftSentBy(send)
  draft.text.value = 'Here it is.'
  // An upload under way makes the send wait, which leaves time to change the text below.
  draft.photo.value = UPLOADING
  // Not awaited yet, since it can't finish before the photo is uploaded.
  const sending = draft.send()
  draft.text.value = meanwhile
  draft.photo.value = uploaded(1)
  await sending
  expect(send).toHaveBeenCalledWith(expect.objectContaining({ message: sent, imageid: 1 }))
  // Text that still begins with what was pressed loses just that part; corrected text is sent
  // whole and leaves nothing.
  expect(draft.text.value).toBe(left)
})
