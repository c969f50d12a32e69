/*
 * Drives the compose store through writing, submitting and clearing drafts, with the message and
 * session calls replaced by mocks. New drafts have negative ids in the store, and the mocked `put`
 * answers with 201 and then 202, so an expected id tells which draft went out first. Tests that
 * need a failure queue it over the defaults which `beforeEach` sets. The auth store matters too:
 * its user decides whose reposts are submitted and whether a draft is still there.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { APIError, NetworkError } from '@/api/errors'
import type { Location } from '@/records/location'
import type { Attachment } from '@/records/message'
import type { Me } from '@/records/user'
import { useAuthStore } from './auth'
import { useComposeStore } from './compose'
import { useFakeApi } from '@/testing/stores'

/**
 * The refusal arrives with HTTP status 200, and the body's `ret` and `status` carry it.
 */
const refused = new APIError(
  { path: '/message', method: 'POST' },
  { status: 200, data: { ret: 3, status: 'Not allowed to post on this group' } },
  'Not allowed to post on this group',
)

const photo = (id: number) => ({ id }) as Attachment
/**
 * Lacks `id` and `item`, which the tests add when they spread it. `as const` keeps `type` the
 * literal 'Offer' instead of widening it to a string.
 */
const draft = { type: 'Offer', description: 'Hardly used' } as const
const member = (id: number) => ({ id, email: 'mel@example.test' }) as Me

const message = {
  put: vi.fn(),
  save: vi.fn(),
  joinAndPost: vi.fn(),
  del: vi.fn(),
  fetch: vi.fn(),
}
const login = vi.fn()

let pinia: ReturnType<typeof useFakeApi>

beforeEach(() => {
  // Has to come first: it also drops the answers set below, along with one-time answers that an
  // earlier test left unused.
  vi.resetAllMocks()
  // The first new draft to be sent becomes 201 and the second 202. A third would get undefined.
  message.put.mockResolvedValueOnce({ id: 201 }).mockResolvedValueOnce({ id: 202 })
  message.joinAndPost.mockResolvedValue({ groupid: 1 })
  message.del.mockResolvedValue({})
  message.fetch.mockResolvedValue({ groups: [] })
  pinia = useFakeApi({ message, session: { login } })
})

it('submits new drafts and one’s own reposts, but not another person’s repost', async () => {
  useAuthStore().setUser(member(5))
  const store = useComposeStore()
  store.setMessage({ ...draft, id: -2, item: 'Lamp 💡', availablenow: 2 })
  store.setGroup(4)
  store.addAttachment({ id: -2, type: 'Offer', attachment: photo(7) })
  store.setMessage({ ...draft, id: 171, item: 'Chair', savedBy: 5 })
  store.setMessage({ ...draft, id: 172, item: 'Desk', savedBy: 6 })
  store.setMessage({ ...draft, id: -3, item: 'Bike', type: 'Wanted' })

  // The first call sets `locked` before it awaits anything, so the second returns true at once and
  // posts nothing twice.
  await Promise.all([store.submit({ type: 'Offer' }), store.submit({ type: 'Offer' })])
  // The repost comes first although it was added later: object keys that are whole numbers are
  // listed in ascending order, before others such as '-2'. The second `takePosted` finds nothing
  // because the first emptied the list.
  expect(store.takePosted()).toEqual([{ id: 171 }, { id: 201 }])
  expect(store.takePosted()).toEqual([])
  expect(message.save).toHaveBeenCalledWith(expect.objectContaining({ id: 171, item: 'Chair', groupid: 4 }))
  // The emoji is sent as escaped text, with a literal backslash, and photos are sent as their ids.
  expect(message.put).toHaveBeenCalledWith(
    expect.objectContaining({ item: 'Lamp \\u{1f4a1}', availablenow: 2, attachments: [7] }),
  )
  // 172 was saved by user 6 while user 5 is signed in, and -3 is of the other type, so neither was
  // among the drafts to post.
  expect(Object.keys(store.messages)).toEqual(['172', '-3'])
  expect(store.progress).toBe(100)
})

it('keeps a refused draft for a retry, and does not list it as posted', async () => {
  useAuthStore().setUser(member(5))
  const store = useComposeStore()
  store.setMessage({ ...draft, id: -2, item: 'Lamp' })
  store.setMessage({ ...draft, id: -3, item: 'Chair' })
  // One-time answers are used before the default, so Lamp goes out and Chair is refused.
  message.joinAndPost.mockResolvedValueOnce({ groupid: 1 }).mockRejectedValueOnce(refused)
  await expect(store.submit({ type: 'Offer' })).rejects.toThrow('Not allowed to post on this group')
  expect(Object.values(store.messages)).toMatchObject([{ item: 'Chair' }])
  // Chair was already stored on the server as 202 when it was refused. That copy is deleted, while
  // the local draft stays for the retry.
  expect(message.del.mock.calls).toEqual([[202]])
  expect(store.posted).toEqual([{ id: 201 }])
})

it('keeps the new password and posts the rest when the sign-in fails', async () => {
  const store = useComposeStore()
  store.setMessage({ ...draft, id: -2, item: 'Lamp' })
  store.setMessage({ ...draft, id: -3, item: 'Chair' })
  // Only Lamp's answer brings a password. Chair gets the default answer, so its entry in `posted`
  // has none.
  message.joinAndPost.mockResolvedValueOnce({ newpassword: 'secret' })
  login.mockRejectedValue(new NetworkError())
  await store.submit({ type: 'Offer' })
  expect(store.posted).toEqual([{ id: 201, newpassword: 'secret' }, { id: 202 }])
})

// The columns are the title, the community chosen before, the new postcode's id, the communities
// near it in order, and the expected choice. Community 9 has another type and is passed over, so
// [9, 1, 2] gives 1. In the last row the postcode is still 1, so community 4 stays although it
// isn't in the list.
it.each([
  ['the nearest of the network', null, 2, [9, 1, 2], 1],
  ['the chosen one while it is near', 2, 2, [1, 2], 2],
  ['another when the chosen one is far away', 4, 2, [1, 2], 1],
  ['none where there is none', 4, 2, [], null],
  ['the chosen one for the same postcode', 4, 1, [1, 2], 4],
])('chooses as community %s', (_, chosen, id, near, expected) => {
  const store = useComposeStore()
  store.setPostcode({ id: 1 } as Location)
  store.setGroup(chosen)
  const groupsnear = near.map((id) => ({ id, type: id === 9 ? 'Other' : 'Trovana' }))
  store.choosePostcode({ id, groupsnear } as Location)
  expect(store.group).toBe(expected)
})

// With no drafts, `nextId` is min(-1) - 1 = -2. It is worked out from `messages` alone, so a photo
// without a draft would leave it at -2, and the next draft would find that photo.
it('creates the draft for a photo, so that its id is not given out again', () => {
  const store = useComposeStore()
  store.addAttachment({ id: store.nextId, type: 'Wanted', attachment: photo(7) })
  expect(store.getDrafts('Wanted')).toMatchObject([{ id: -2 }])
  expect(store.nextId).toBe(-3)
})

it('signs a new member in, who goes on with what they wrote as a visitor', async () => {
  const store = useComposeStore()
  store.setEmail('new@example.test')
  store.setMessage({ ...draft, id: -2, item: 'Lamp' })
  store.setMessage({ ...draft, id: -3, item: 'Bike', type: 'Wanted' })
  // `newuser` and `newpassword` together describe an account made while posting, and the store
  // signs in with that password and the address from `setEmail`.
  message.joinAndPost.mockResolvedValue({ groupid: 1, newuser: 77, newpassword: 'secret' })
  login.mockResolvedValue({ ret: 0, user: member(77) })

  await store.submit({ type: 'Offer' })
  expect(store.posted).toEqual([{ id: 201, newpassword: 'secret' }])
  expect(login).toHaveBeenCalledWith({ email: 'new@example.test', password: 'secret' })
  expect(useAuthStore().user?.id).toBe(77)
  expect(store.getMessage(-3)?.item).toBe('Bike')

  // The draft passed from the visitor to member 77, but a different member must not see it.
  useAuthStore().setUser(member(78))
  expect(store.getMessage(-3)).toBeUndefined()
})

it('does not give old photos to a new draft with the same id', () => {
  const store = useComposeStore()
  store.setItem({ id: -2, type: 'Offer', item: 'Lamp' })
  store.addAttachment({ id: -2, type: 'Offer', attachment: photo(7) })
  // Once the only draft is gone, -2 is the next free id again, so its photos have to go with it.
  store.clearMessage({ id: -2 })
  store.setDescription({ id: -2, type: 'Offer', description: 'Another' })
  expect(store.getMessage(-2)).toMatchObject({ type: 'Offer', item: null, description: 'Another' })
  expect(store.getAttachments(-2)).toEqual([])
})

it('saves neither an upload nor a new password', () => {
  const saved = vi.fn()
  // Pinia applies a plugin only to stores created after it was added, so this precedes
  // `useComposeStore()`. `void` makes the plugin return nothing, since Pinia would merge a
  // returned value into the store.
  pinia.use(({ options }) => void saved.mockImplementation(options.saved!))
  const store = useComposeStore()
  store.setUploading(true)
  expect(saved(store.$state)).toHaveProperty('messages')
  expect(saved(store.$state)).not.toHaveProperty('uploading')
  // Entries in `posted` can hold a new password, which must not reach the device's storage.
  expect(saved(store.$state)).not.toHaveProperty('posted')
})

it('begins a new post with what was written, and without what was only copied', () => {
  const store = useComposeStore()
  // Against this copy only the item differs, so 'Sofa' is carried over, while the description
  // falls back to null and `availablenow` is left out. Photo 7 is a separate but equal object here
  // and still counts as copied, so only photo 8 remains.
  const original = { item: 'Chair', description: 'Oak', availablenow: 3, photos: [photo(7)], group: null }
  store.setMessage({ ...draft, id: 171, item: 'Sofa', description: 'Oak', availablenow: 3, original })
  store.setAttachmentsForMessage({ id: 171, attachments: [photo(7), photo(8)] })
  store.startNew(store.getMessage(171)!)
  expect(Object.values(store.messages)).toEqual([
    { id: -2, type: 'Offer', item: 'Sofa', description: null, changed: expect.any(Number) },
  ])
  expect(store.getAttachments(-2)).toEqual([photo(8)])
})
