import { beforeEach, expect, it, vi } from 'vitest'
import { APIError } from '@/api/errors'
import type { Attachment } from '@/records/message'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { useComposeStore } from './compose'
import { useFakeApi } from '@/testing/stores'

const refused = new APIError(
  { path: '/message', method: 'POST' },
  { status: 200, data: { ret: 3, status: 'Not allowed to post on this group' } },
  'Not allowed to post on this group',
)

const photo = (id: number) => ({ id }) as Attachment
const draft = { type: 'Offer', description: null } as const
const member = (id: number) => ({ id, email: 'mel@example.test' }) as Me

const message = {
  put: vi.fn(),
  save: vi.fn(),
  joinAndPost: vi.fn(),
  del: vi.fn(),
}
const login = vi.fn()

let pinia: ReturnType<typeof useFakeApi>

beforeEach(() => {
  vi.resetAllMocks()
  message.put.mockResolvedValueOnce({ id: 201 }).mockResolvedValueOnce({ id: 202 })
  message.joinAndPost.mockResolvedValue({ groupid: 1 })
  message.del.mockResolvedValue({})
  pinia = useFakeApi({ message, session: { login } })
})

it('posts new items, and posts an old one again, but not what somebody else wanted to repost', async () => {
  useAuthStore().setUser(member(5))
  const store = useComposeStore()
  store.setMessage({ ...draft, id: -2, item: 'Lamp', availablenow: 2 })
  store.addAttachment({ id: -2, attachment: photo(7) })
  store.setMessage({ ...draft, id: 171, item: 'Chair', savedBy: 5 })
  store.setMessage({ ...draft, id: 172, item: 'Desk', savedBy: 6 })
  store.setMessage({ ...draft, id: -3, item: 'Bike', type: 'Wanted' })

  const results = await store.submit({ type: 'Offer' })
  expect(results).toMatchObject([{ id: 171, groupid: 1 }, { id: 201 }])
  expect(message.save).toHaveBeenCalledWith(expect.objectContaining({ id: 171, item: 'Chair' }))
  expect(message.put).toHaveBeenCalledWith(
    expect.objectContaining({ item: 'Lamp', availablenow: 2, attachments: [7] }),
  )
  expect(Object.keys(store.messages)).toEqual(['172', '-3'])
  expect(store.progress).toBe(100)
})

it('keeps what was refused for another try, and nothing of it among the posts', async () => {
  useAuthStore().setUser(member(5))
  const store = useComposeStore()
  store.setMessage({ ...draft, id: -2, item: 'Lamp' })
  store.setMessage({ ...draft, id: -3, item: 'Chair' })
  message.joinAndPost.mockResolvedValueOnce({ groupid: 1 }).mockRejectedValueOnce(refused)
  await expect(store.submit({ type: 'Offer' })).rejects.toThrow('Not allowed to post on this group')
  expect(Object.values(store.messages)).toMatchObject([{ item: 'Chair' }])
  expect(message.del.mock.calls).toEqual([[202]])
})

it('signs a new member in, who goes on with what they wrote as a visitor', async () => {
  const store = useComposeStore()
  store.setEmail('new@example.test')
  store.setMessage({ ...draft, id: -2, item: 'Lamp' })
  store.setMessage({ ...draft, id: -3, item: 'Bike', type: 'Wanted' })
  message.joinAndPost.mockResolvedValue({ groupid: 1, newuser: 77, newpassword: 'secret' })
  login.mockResolvedValue({ ret: 0, user: member(77) })

  expect(await store.submit({ type: 'Offer' })).toMatchObject([{ newuser: 77, newpassword: 'secret' }])
  expect(login).toHaveBeenCalledWith({ email: 'new@example.test', password: 'secret' })
  expect(useAuthStore().user?.id).toBe(77)
  expect(store.getMessage(-3)?.item).toBe('Bike')

  useAuthStore().setUser(member(78))
  expect(store.getMessage(-3)).toBeUndefined()
})

it('hands no photos on to the next draft of the same id', () => {
  const store = useComposeStore()
  store.setItem({ id: -2, type: 'Offer', item: 'Lamp' })
  store.addAttachment({ id: -2, attachment: photo(7) })
  store.clearMessage({ id: -2 })
  store.setDescription({ id: -2, type: 'Offer', description: 'Another' })
  expect(store.getMessage(-2)).toMatchObject({ type: 'Offer', item: null, description: 'Another' })
  expect(store.getAttachments(-2)).toEqual([])
})

it('forgets an upload that a restart has ended', () => {
  const saved = vi.fn()
  pinia.use(({ options }) => void saved.mockImplementation(options.saved!))
  const store = useComposeStore()
  store.setUploading(true)
  expect(saved(store.$state)).toHaveProperty('messages')
  expect(saved(store.$state)).not.toHaveProperty('uploading')
})
