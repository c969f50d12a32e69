import { ref, watch } from 'vue'
import { useApi } from '@/api'
import { isRefusal } from '@/api/errors'
import { COUNTRY_BOUNDS } from '@/components/maps/mapDefaults'
import { useLoad } from '@/composables/useLoad'
import type { MapMessage } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import { logFailure } from '@/utils/logFailure'
import { shuffle } from '@/utils/shuffle'

const MIN_SEARCH_LENGTH = 2
const MAX_PHOTOS = 20

/** The posts about a kind of item across the country, and photos from a random choice of the offers. */
export function useItemPosts(item = '') {
  const api = useApi()
  const messages = useMessagesStore()
  // These entries have no photos, so they must stay out of the post cache.
  const posts = useLoad(
    () => item.length >= MIN_SEARCH_LENGTH && item,
    (search) =>
      api.message.fetchOnMap({ subaction: 'searchmess', search, exactonly: true, ...COUNTRY_BOUNDS }),
  )
  const images = ref<string[]>([])
  const findingPhotos = ref(false)

  async function photoOf(id: number) {
    try {
      await messages.fetch({ id, summary: true })
      return messages.get(id)?.attachments?.[0]?.paththumb
    } catch (error) {
      // A post that has gone is skipped. Any other failure ends the search for photos.
      if (!isRefusal(error)) throw error
    }
  }

  async function findPhotos(found: MapMessage[], isStale: () => boolean) {
    const offers = found.filter(({ type, lat, lng }) => type === 'Offer' && (lat || lng))
    let accepted = 0
    for (const { id } of shuffle(offers)) {
      if (isStale() || accepted >= MAX_PHOTOS) return
      const photo = await photoOf(id)
      if (!photo) continue
      accepted++
      if (!images.value.includes(photo)) images.value.push(photo)
    }
  }

  watch(
    () => posts.data,
    async (found = [], _, onCleanup) => {
      let stale = false
      onCleanup(() => (stale = true))
      findingPhotos.value = true
      await findPhotos(found, () => stale).catch(logFailure('No more photos'))
      if (!stale) findingPhotos.value = false
    },
  )

  return { posts, images, findingPhotos }
}
