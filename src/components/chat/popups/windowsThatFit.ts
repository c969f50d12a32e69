import type { PopupChat } from '@/store/popupchats'

export const MIN_WIDTH = 320

/** The windows to show side by side, by ascending id. The one opened last always gets a place. */
export function windowsThatFit(
  windows: PopupChat[],
  screenWidth: number,
  latest: number | null,
): PopupChat[] {
  let room = screenWidth
  return windows
    .toSorted((a, b) => Number(b.id === latest) - Number(a.id === latest))
    .filter(({ width = MIN_WIDTH }) => {
      const needed = Math.min(width, screenWidth)
      if (needed > room) return false
      room -= needed
      return true
    })
    .sort((a, b) => a.id - b.id)
}
