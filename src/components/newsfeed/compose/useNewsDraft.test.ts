import { expect, it } from 'vitest'
import { createApp } from 'vue'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useFakeApi } from '@/testing/stores'
import { useNewsDraft, type DraftPhotoState } from './useNewsDraft'

const NONE = { choosing: false, uploading: false }
const UPLOADING = { choosing: true, uploading: true }
const uploaded = (id: number) => ({ ...NONE, uploaded: { id, paththumb: `/${id}.jpg` } })

it.each<[string, DraftPhotoState, DraftPhotoState]>([
  ['clears the photo that was sent', uploaded(1), NONE],
  ['keeps an upload that began during the send', { ...uploaded(1), ...UPLOADING }, UPLOADING],
  ['keeps a photo that was added during the send', uploaded(2), uploaded(2)],
])('%s', async (_, meanwhile, left) => {
  async function send() {
    draft.photo.value = meanwhile
    return 5
  }
  useFakeApi({
    news: { send, fetch: async () => ({ id: 5, threadhead: 5, type: 'Message', added: '2024-03-04' }) },
  })
  useAuthStore().user = { id: 1, displayname: 'Mo' } as Me
  const draft = createApp({}).runWithContext(() => useNewsDraft({ onSent: () => {} }))
  draft.text.value = 'Whose cat is this?'
  draft.photo.value = uploaded(1)
  await draft.send()
  expect(draft.text.value).toBe('')
  expect(draft.photo.value).toEqual(left)
})
