import type { PopupChat } from '@/store/popupchats'

export const MIN_WIDTH = 320

// In multiples of the text size. On narrower screens the page needs the room itself.
const MIN_SCREEN = 77
/** As the greatest width of a members' page. */
const MAX_PAGE = 80
/** As `--page-width` in the theme. */
const MAIN_COLUMN = 42
/** The least width of the right sidebar, with the space on both sides of it, in pixels. */
const MIN_SIDEBAR = 328

/** The pixels beside a page's main column, on a screen whose width is given in pixels and in multiples of the text size. */
export function roomForWindows(pixels: number, relativeWidth: number): number {
  if (relativeWidth < MIN_SCREEN) return 0
  const beside = (width: number) => Math.max(0, (pixels * (1 - width / relativeWidth)) / 2)
  // The right sidebar pushes the main column out of the middle.
  return Math.round(Math.max(beside(MAIN_COLUMN), beside(MAX_PAGE) + MIN_SIDEBAR))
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
