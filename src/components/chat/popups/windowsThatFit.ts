import type { PopupChat } from '@/store/popupchats'

export const MIN_WIDTH = 320

// In multiples of the text size. On narrower screens the page needs the room itself.
const MIN_SCREEN = 77
/** As `--page-width` in the theme. */
const MAIN_COLUMN = 42

/** The pixels beside a page's main column, on a screen whose width is given in pixels and in multiples of the text size. */
export function roomForWindows(pixels: number, relativeWidth: number): number {
  if (relativeWidth < MIN_SCREEN) return 0
  const share = (1 - MAIN_COLUMN / relativeWidth) / 2
  return Math.max(MIN_WIDTH, Math.round(pixels * share))
}

/** The windows to show side by side, by ascending id. The one opened last always gets a place. */
export function windowsThatFit(windows: PopupChat[], room: number, latest: number | null): PopupChat[] {
  let free = room
  return windows
    .toSorted((a, b) => Number(b.id === latest) - Number(a.id === latest))
    .filter(({ width = MIN_WIDTH }) => {
      const needed = Math.min(width, room)
      if (needed > free) return false
      free -= needed
      return true
    })
    .sort((a, b) => a.id - b.id)
}
