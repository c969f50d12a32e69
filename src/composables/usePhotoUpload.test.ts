/*
 * Runs the upload queue inside a mounted component, with an API whose uploads stay open until a
 * test settles them. The callbacks write into one list of events, so their order can be compared,
 * and the busy flag is read from the compose store. Each step is followed by a flush, which lets
 * the queue move on before the test looks.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { provideApi, type Api } from '@/api'
import { useComposeStore } from '@/store/compose'
import { useFakeApi } from '@/testing/stores'
import { usePhotoUpload } from './usePhotoUpload'

vi.mock('@/utils/photos', () => ({ shrinkPhoto: async (photo: File) => photo }))

/**
 * One entry for each upload that has begun, in order, so its length also shows how many were sent.
 */
let answers: { resolve: (image: object) => void; reject: (error: Error) => void; signal: AbortSignal }[]

const upload = (_: object, { signal }: { signal: AbortSignal }) =>
  new Promise<object>((resolve, reject) => {
    // Rejects on abort, so that a cancelled upload settles instead of staying open.
    signal.addEventListener('abort', () => reject(new Error('aborted')))
    answers.push({ resolve, reject, signal })
  })
const api = { image: { upload } } as unknown as Api

beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  answers = []
})

async function setUp(count: number) {
  const pinia = useFakeApi(api)
  const events: string[] = []
  let upload!: ReturnType<typeof usePhotoUpload>
  const host = mount(
    {
      setup() {
        // Called within `setup`, so that unmounting the host closes the screen for it.
        upload = usePhotoUpload(
          { imgtype: 'Message', imgflag: 'message' },
          {
            uploaded: ({ id }) => events.push(`photo ${id}`),
            // Notes the flag at the very moment of the call; reading it afterwards couldn't tell
            // which came first.
            finished: () => events.push(`finished, ${useComposeStore().uploading ? 'busy' : 'free'}`),
          },
        )
        return () => null
      },
    },
    { global: { plugins: [pinia, { install: (app) => void provideApi(app, api) }] } },
  )
  for (let n = 0; n < count; n++) upload.add(new File(['x'], `${n}.jpg`))
  await flushPromises()
  return { host, upload, events, uploading: () => useComposeStore().uploading }
}

it('sends one photo after the other, and clears the busy flag before it reports the end', async () => {
  const { events, uploading } = await setUp(2)
  expect(answers).toHaveLength(1)
  answers[0]!.resolve({ id: 1 })
  await flushPromises()
  expect(uploading()).toBe(true)
  answers[1]!.resolve({ id: 2 })
  await flushPromises()
  expect(events).toEqual(['photo 1', 'photo 2', 'finished, free'])
})

it('clears the busy flag after a failure, and ends the batch once the photo is removed', async () => {
  const { upload, events, uploading } = await setUp(2)
  answers[0]!.reject(new Error('500'))
  await flushPromises()
  // That a second entry exists shows that the queue goes on past a failed photo. The batch isn't
  // reported as finished while that photo is still in the list.
  answers[1]!.resolve({ id: 2 })
  await flushPromises()
  expect(uploading()).toBe(false)
  expect(events).toEqual(['photo 2'])
  upload.remove(upload.photos.value[0]!)
  // No flush comes before this, so the removal itself has to report the end.
  expect(events).toEqual(['photo 2', 'finished, free'])
})

it('stops when its screen closes', async () => {
  const { host, events, uploading } = await setUp(2)
  host.unmount()
  await flushPromises()
  // A single aborted signal means that the running upload was cancelled and the second photo was
  // not sent.
  expect(answers.map(({ signal }) => signal.aborted)).toEqual([true])
  expect(uploading()).toBe(false)
  expect(events).toEqual([])
})
