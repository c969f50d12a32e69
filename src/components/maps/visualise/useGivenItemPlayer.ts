import { useTimeoutFn } from '@vueuse/core'
import { computed, shallowRef, watch } from 'vue'
import { useApi } from '@/api'
import { onLeave, useShown } from '@/composables/useShown'
import type { GivenItem } from '@/records/activity'
import type { Context } from '@/records/common'
import type { BoundingBox } from '@/records/group'
import { pageOf } from '@/store/helpers/cache'
import { RequestCounter } from '@/store/helpers/RequestCounter'
import { itemBounds, randomThanks } from './givenItems'

interface Scene {
  duration: number
  /** Where the photo and the taker are, or are heading. Absent while they aren't shown. */
  photo?: 'giver' | 'taker'
  taker?: 'giver' | 'taker'
  others?: boolean
  replies?: boolean
  thanks?: boolean
}

/** What follows the flight to an item. The giver is in all scenes. */
const SCENES: Scene[] = [
  { duration: 1000 },
  { duration: 500, photo: 'giver' },
  { duration: 500, photo: 'giver', taker: 'taker', others: true },
  { duration: 2000, photo: 'giver', taker: 'taker', others: true, replies: true },
  { duration: 2000, photo: 'giver', taker: 'giver' },
  { duration: 3000, photo: 'taker', taker: 'taker' },
  { duration: 2000, taker: 'taker', thanks: true },
]

/** Plays how the items of an area changed hands, one after the other, until the server has no more. */
export function useGivenItemPlayer(flyTo: (bounds: BoundingBox) => Promise<unknown>) {
  const api = useApi()
  const current = shallowRef<{ item: GivenItem; thanks: string }>()
  const step = shallowRef(0)
  const scene = computed(() => SCENES[step.value]!)
  const error = shallowRef<unknown>()
  let area: BoundingBox | undefined
  let list: GivenItem[] = []
  /** Null once the server has no more. */
  let context: Context | null | undefined
  const runs = new RequestCounter()

  const timer = useTimeoutFn(nextScene, () => scene.value.duration, { immediate: false })
  onLeave(() => {
    runs.next()
    timer.stop()
  })
  const shown = useShown()
  watch(shown, () => shown.value && area && nextItem())

  function nextScene() {
    if (step.value === SCENES.length - 1) return nextItem()
    step.value++
    timer.start()
  }

  async function nextItem() {
    const run = runs.next()
    current.value = error.value = undefined
    try {
      if (!list.length && context !== null) {
        const answer = await api.visualise.fetch({ ...area!, context })
        ;({ records: list, context } = pageOf(answer.list, answer.context, context))
      }
    } catch (failure) {
      error.value = failure
    }
    if (runs.isStale(run)) return
    const item = list.shift()
    if (!item) return
    await flyTo(itemBounds(item))
    if (runs.isStale(run)) return
    step.value = 0
    current.value = { item, thanks: randomThanks() }
    timer.start()
  }

  /** Only the first call counts, so that later moves of the map change nothing. */
  function start(bounds: BoundingBox) {
    if (area) return
    area = bounds
    void nextItem()
  }

  return { current, scene, error, start, retry: nextItem }
}
