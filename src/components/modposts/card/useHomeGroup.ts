import { computedAsync, type MaybeComputedElementRef } from '@vueuse/core'
import { ref } from 'vue'
import type { NearbyGroup } from '@/records/location'
import type { Message } from '@/records/message'
import { useLocationsStore } from '@/store/locations'
import { useWhenSeen } from '@/composables/useWhenSeen'
import { logFailure } from '@/utils/logFailure'

const nearest = new Map<string, Promise<NearbyGroup | undefined>>()

/** The group nearest to a point. Many posts come from one place, which is looked up once. */
function nearestTo(lat: number, lng: number) {
  const key = `${lat},${lng}`
  const known = nearest.get(key)
  if (known) return known
  const asked = useLocationsStore()
    .nearest({ lat, lng })
    .then((place) => place?.groupsnear?.[0])
  nearest.set(key, asked)
  asked.catch(() => nearest.delete(key))
  return asked
}

/** The group on which a post perhaps ought to be: the one nearest to it, when it is on others only. */
export function useHomeGroup(message: () => Message, place: MaybeComputedElementRef) {
  const seen = ref(false)
  useWhenSeen(place, () => (seen.value = true))

  return computedAsync(
    async () => {
      const { lat, lng, groups } = message()
      if (!seen.value || !lat || !lng || !groups?.length) return undefined
      const group = await nearestTo(lat, lng)
      return groups.some(({ namedisplay }) => namedisplay === group?.namedisplay) ? undefined : group
    },
    undefined,
    { onError: logFailure('No home group for a post') },
  )
}
