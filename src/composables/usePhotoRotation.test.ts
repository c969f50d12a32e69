import { expect, it, vi } from 'vitest'
import { later } from '@/testing/stores'
import { usePhotoRotation } from './usePhotoRotation'

const rotate = vi.hoisted(() => vi.fn())
vi.mock('@/api', () => ({ useApi: () => ({ image: { rotate } }) }))

it('sends one turn at a time, and then reloads that picture wherever it shows', async () => {
  const [answer, accept] = later<void>()
  rotate.mockReset().mockReturnValue(answer)
  const photo = usePhotoRotation('story', () => ({ id: 1, address: '/large' }))
  const thumbnail = usePhotoRotation('story', () => ({ id: 1, address: '/small?w=9' }))
  const otherKind = usePhotoRotation('user', () => ({ id: 1, address: '/logo' }))
  const before = [photo.source.value, otherKind.source.value]

  const turned = Promise.all([photo.rotate('right'), photo.rotate('right')])
  expect(photo.source.value).toBe(before[0])
  const now = vi.spyOn(Date, 'now').mockReturnValue(7)
  accept()
  await turned
  now.mockRestore()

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
