/*
 * Checks how a turn is sent, and when the address in `source` changes, with a fake API and a fake
 * `Image`. Before each turn the composable loads two pictures, the one on show and a fresh copy,
 * and compares their looks; the tests steer that through `shapeOf` and `isSlow`. The times of
 * turns are kept for the whole module and outlive a test, so each test uses an id of its own.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { OutcomeUnknownError } from '@/api/errors'
import { later } from '@/testing/stores'
import { usePhotoRotation } from './usePhotoRotation'

/**
 * `vi.mock` is moved above the imports, so what its factory uses has to be hoisted too.
 */
const rotate = vi.hoisted(() => vi.fn())
vi.mock('@/api', () => ({ useApi: () => ({ image: { rotate } }) }))

/** The pictures that were asked for. Each comes at once, with its shape, unless the connection is slow. */
let loaded: HTMLImageElement[]
let isSlow: boolean
let shapeOf: (address: string) => { naturalWidth: number }

beforeEach(() => {
  loaded = []
  isSlow = false
  shapeOf = () => ({ naturalWidth: 4 })
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => new Response()),
  )
  // A plain function, since an arrow function can't be called with `new`. The load event waits for
  // a microtask because `src` is assigned only after the constructor has returned.
  vi.stubGlobal('Image', function (this: HTMLImageElement) {
    loaded.push(this)
    if (isSlow) return
    queueMicrotask(() => {
      Object.assign(this, shapeOf(this.src))
      this.onload?.(new Event('load'))
    })
  })
  // Vitest runs a function returned from `beforeEach` as the clean-up after the test.
  return () => vi.unstubAllGlobals()
})

it('sends one turn at a time, and then reloads that picture wherever it shows', async () => {
  const [answer, accept] = later<void>()
  rotate.mockReset().mockReturnValue(answer)
  const photo = usePhotoRotation('story', () => ({ id: 1, address: '/large' }))
  const thumbnail = usePhotoRotation('story', () => ({ id: 1, address: '/small?w=9' }))
  const otherKind = usePhotoRotation('user', () => ({ id: 1, address: '/logo' }))
  const before = [photo.source.value, otherKind.source.value]

  // The first call sets `turning` before it waits for anything, so the second returns at once and
  // the API is called only once.
  const turned = Promise.all([photo.rotate('right'), photo.rotate('right')])
  expect(photo.source.value).toBe(before[0])
  expect(fetch).not.toBeCalled()
  // Set before the answer comes, because the time of the turn is taken after it. That time, 7,
  // becomes the end of both addresses of story 1, joined with "&" where a query exists. User 1 has
  // another key and keeps its address.
  const now = vi.spyOn(Date, 'now').mockReturnValue(7)
  accept()
  await turned
  now.mockRestore()
  expect(fetch).toBeCalledWith('/large', expect.objectContaining({ cache: 'reload' }))

  expect(rotate.mock.calls).toEqual([[1, -90, 'story']])
  expect([photo, thumbnail, otherKind].map(({ source }) => source.value)).toEqual([
    '/large?7',
    '/small?w=9&7',
    before[1],
  ])
})

it('can be tried again after a failure', async () => {
  rotate.mockReset().mockRejectedValue(new Error('offline'))
  const photo = usePhotoRotation('user', () => ({ id: 2, address: '/face' }))
  await expect(photo.rotate('left')).rejects.toThrow('offline')
  expect(photo.turning.value).toBeUndefined()
})

it('shows the picture as it now is after a lost answer, once it has loaded', async () => {
  rotate.mockReset().mockImplementation(async () => {
    // Slow only from here on, so that the two pictures of the comparison still load and just the
    // third, fetched after the lost answer, hangs.
    isSlow = true
    throw new OutcomeUnknownError()
  })
  const photo = usePhotoRotation('user', () => ({ id: 3, address: '/face' }))
  const before = photo.source.value
  const now = vi.spyOn(Date, 'now').mockReturnValue(7)
  const turned = expect(photo.rotate('left')).rejects.toThrow(OutcomeUnknownError)
  // The index matters: the comparison has already asked for the same address as its second
  // picture.
  await vi.waitFor(() => expect(loaded[2]).toMatchObject({ src: '/face?7' }))
  now.mockRestore()
  expect(photo.source.value).toBe(before)
  loaded[2]!.onload!(new Event('load'))
  await turned
  expect(photo.source.value).toBe('/face?7')
})

it('shows a picture that somebody else has turned, and turns it only with the next press', async () => {
  rotate.mockReset().mockResolvedValue(undefined)
  const photo = usePhotoRotation('message', () => ({ id: 4, address: '/sofa' }))
  const before = photo.source.value
  // Only the address on show has the old width of 4. The fresh copy has 3, so the first press
  // adopts that copy and throws. At the second press both have 3, and the turn is sent.
  shapeOf = (address) => ({ naturalWidth: address === before ? 4 : 3 })
  await expect(photo.rotate('left')).rejects.toThrow('Somebody else has turned this photo')
  expect(rotate).not.toHaveBeenCalled()
  expect(photo.source.value).toBe(loaded[1]!.src)
  await photo.rotate('left')
  expect(rotate).toHaveBeenCalledOnce()
})
