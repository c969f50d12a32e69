import { useEventListener, useTimeoutFn } from '@vueuse/core'
import type { Router } from 'vue-router'

/** The height of the top bar. With a phone's notch it is higher, and covers some of what is looked for. */
export const BAR_PX = 64
const REST_MS = 150

const endOfPage = () => document.documentElement.scrollHeight - innerHeight

/** What is to stay where it is, where it last stood on the screen, and how far the page was then scrolled. */
interface Held {
  anchor: Element | null
  top: number
  y: number
  end: number
  /** What stays if the anchor is hidden by then, such as a menu's entry that was tapped. */
  otherwise?: Held
}

let held: Held = { anchor: null, top: 0, y: 0, end: 0 }

/** What is hidden or has left has no place, and reports its position as 0. */
const isDrawn = (element: Element) => element.getClientRects().length > 0

/** Says what is to stay where it is when the page changes next, or which place it is to take. */
export function holdPlace(anchor: Element | null, top = anchor?.getBoundingClientRect().top ?? 0) {
  held = { anchor: anchor && isDrawn(anchor) ? anchor : null, top, y: scrollY, end: endOfPage() }
}

/** Scrolls to the start of what somebody is to read next, and keeps it there. */
export function showStart(element: Element | null) {
  element?.scrollIntoView({ block: 'start' })
  holdPlace(element)
}

/** Bars and dialogs stay where they are when the page changes, and what is inside a scrolling box moves by itself. */
function scrollsWithPage(element: Element) {
  const main = element.closest('main')
  if (!main) return false
  for (let part: Element | null = element; part; part = part.parentElement) {
    const { position, overflowY } = getComputedStyle(part)
    const isBox = part !== element && part !== main && main.contains(part) && /auto|scroll/.test(overflowY)
    if (isBox || /fixed|sticky/.test(position)) return false
  }
  return true
}

function isWhole(element: Element) {
  const { top, bottom } = element.getBoundingClientRect()
  return top >= BAR_PX && bottom <= innerHeight
}

/** Whether most of an element is under the bar, and its end in the upper part of the screen: one reads what follows. */
export function hasPassed(element: Element) {
  const { top, bottom } = element.getBoundingClientRect()
  return top + bottom < 2 * BAR_PX && bottom < innerHeight * 0.4
}

function startOfReading() {
  let start = BAR_PX
  let part = document.elementFromPoint(innerWidth / 2, BAR_PX)
  for (; part; part = part.parentElement) {
    if (hasPassed(part)) start = Math.max(start, part.getBoundingClientRect().bottom)
  }
  return start
}

/** Looks below dialogs and toasts only where there are any, because that takes long on a page with many cards. */
function findPart(line: number) {
  const top = document.elementFromPoint(innerWidth / 2, line)
  if (top && scrollsWithPage(top)) return top
  return document.elementsFromPoint(innerWidth / 2, line).find(scrollsWithPage)
}

/** The field that somebody types in, or else the first part of what they read that begins in view. */
function findAnchor() {
  const field = document.activeElement?.closest('input, textarea, [contenteditable=true]')
  if (field && scrollsWithPage(field) && isWhole(field)) return field
  // While the app starts, there is nothing yet.
  if (!document.querySelector('main')) return
  for (let line = startOfReading(); line < innerHeight; line *= 1.1) {
    let hit = findPart(line)
    if (!hit || hit.getBoundingClientRect().top < BAR_PX) continue
    // What surrounds it is more likely to stay when a part of a card is drawn anew.
    while (hit.parentElement && isWhole(hit.parentElement)) hit = hit.parentElement
    return hit
  }
}

/**
 * Keeps what somebody reads where it is when something above it comes, goes or grows. It replaces the scroll anchoring of
 * the engines: WebKit has none, and Chromium's often chooses a part of the page that the bar covers.
 */
export function keepPlace(router: Router) {
  const { body } = document
  body.style.overflowAnchor = 'none'
  // The rule for reduced motion gives each change of a style a transition.
  body.style.transition = 'none'

  let shift = 0
  let isTouched = false
  let isMoving = false

  /** While the page moves, an anchor is kept for as long as it is in the upper half: looking for one takes time. */
  function look() {
    const top = held.anchor?.getBoundingClientRect().top ?? 0
    const isEnough = isMoving && top >= BAR_PX && top < innerHeight / 2
    holdPlace((!isEnough && findAnchor()) || held.anchor)
  }

  function shiftTo(distance: number) {
    shift = distance
    body.style.marginTop = distance ? `${distance}px` : ''
  }

  // Setting the scroll position would stop a gliding page. So while the page moves, its content is shifted instead.
  function settle() {
    correct()
    isMoving = false
    if (shift) {
      const distance = -shift
      shiftTo(0)
      scrollBy({ top: distance, behavior: 'instant' })
    }
    look()
  }

  const rest = useTimeoutFn(
    // After a slow frame, the next scroll event may have come only now.
    () => requestAnimationFrame(() => isTouched || rest.isPending.value || settle()),
    REST_MS,
    { immediate: false },
  )

  function onMove() {
    isMoving = true
    rest.start()
  }

  function correct() {
    while (held.otherwise && !(held.anchor && isDrawn(held.anchor))) held = held.otherwise
    const { anchor, top, y, end } = held
    // The engine itself scrolls back when the page has become too short for its position.
    const isCut = y > endOfPage() && endOfPage() < end
    const scrolled = isCut ? 0 : scrollY - y
    const isOnPurpose = scrolled && !isMoving
    if (shift && scrollY <= 0) shiftTo(0)
    else if (anchor && isDrawn(anchor) && scrollY > 0 && !isOnPurpose) {
      const moved = anchor.getBoundingClientRect().top + scrolled - top
      if (Math.abs(moved) >= 1) {
        shiftTo(Math.min(shift - moved, scrollY))
        if (!isMoving) rest.start()
      }
    }
    look()
  }

  new ResizeObserver(correct).observe(body)
  const passive = { passive: true }
  useEventListener(
    'scroll',
    () => {
      correct()
      onMove()
    },
    passive,
  )
  // Something may change in the very frame in which the page begins to move.
  useEventListener('wheel', onMove, passive)
  useEventListener(
    'click',
    ({ target }) => {
      // The words or the icon in a button may change with the press.
      const pressed = (target as Element).closest('a, button') ?? (target as Element)
      if (!scrollsWithPage(pressed)) return
      const otherwise = held
      holdPlace(pressed)
      held.otherwise = otherwise
    },
    { capture: true },
  )
  // The router notes how far the page that one leaves is scrolled.
  useEventListener('popstate', settle, { capture: true })
  router.beforeEach((to, from) => {
    if (to.path !== from.path) settle()
  })
  useEventListener(
    'touchstart',
    ({ target }) => {
      isTouched = isMoving = true
      const release = ({ touches }: TouchEvent) => {
        isTouched = touches.length > 0
        rest.start()
      }
      // An element that is taken out of the page meanwhile still gets these events, and nothing else does.
      useEventListener(target, ['touchend', 'touchcancel'], release, { once: true })
    },
    passive,
  )
}
