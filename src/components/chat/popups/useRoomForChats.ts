import { createSharedComposable, useWindowSize } from '@vueuse/core'
import { computed } from 'vue'
import { useScreenWidth } from '@/composables/useScreenWidth'
import { roomForWindows } from './windowsThatFit'

/** How wide the floating chats may be together, in pixels. Where the page needs all of the screen, there is no room. */
export const useRoomForChats = createSharedComposable(() => {
  const { width } = useWindowSize({ includeScrollbar: false })
  const relativeWidth = useScreenWidth()
  return computed(() => roomForWindows(width.value, relativeWidth.value))
})
