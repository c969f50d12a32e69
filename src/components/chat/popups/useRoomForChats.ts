import { createSharedComposable, useWindowSize } from '@vueuse/core'
import { computed } from 'vue'
import { roomForWindows } from './windowsThatFit'

/** How wide the floating chats may be together, in pixels. Where the page needs all of the screen, there is no room. */
export const useRoomForChats = createSharedComposable(() => {
  const { width } = useWindowSize({ includeScrollbar: false })
  return computed(() => {
    const textSize = parseFloat(getComputedStyle(document.documentElement).fontSize)
    return roomForWindows(width.value, textSize)
  })
})
