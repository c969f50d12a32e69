import { refAutoReset, useEventListener } from '@vueuse/core'

// Two taps of one finger come up to this far apart, in time and on the screen.
const DOUBLE_TAP_MS = 500
const DOUBLE_TAP_PX = 40
// Nobody taps on purpose so soon after something has come or gone.
const REACTION_MS = 400
// Nobody presses this soon after a press because they have read the next card.
const NEXT_CARD_MS = 900
// Whoever has pressed nothing for a while expects no change, and takes longer to notice it.
const EXPECTING_MS = 3000
const SURPRISED_MS = 1000

const CONTROLS =
  'a, button, input, select, textarea, summary, label, [role=button], [role=menuitem], [role=tab]'

interface Tap {
  x: number
  y: number
  at: number
  control: Element | null
  label: string
  /** Until when another tap at the same place counts as meant for what was there before. */
  until: number
}

let last: Tap | undefined

const labelOf = (control: Element | null) => control?.getAttribute('aria-label') ?? control?.textContent ?? ''

/**
 * A card has just left its list, and the next one has come under the finger or the mouse, or a question has opened by
 * itself. Areas that are marked with `aria-disabled` while this holds take no clicks.
 */
export const ignoringTaps = refAutoReset(false, () => {
  const now = performance.now()
  if (!last || now >= last.until + EXPECTING_MS) return SURPRISED_MS
  return Math.max(DOUBLE_TAP_MS, last.at + NEXT_CARD_MS - now)
})

/**
 * A question has opened that nobody has asked for. Also somebody who has just pressed something must first read it.
 */
export function ignoreTapsOnQuestion() {
  last = undefined
  ignoringTaps.value = true
}

/** Says that something has come or gone on the screen, so that a tap right now was meant for what was there before. */
export function noteScreenChange() {
  if (last) last.until = Math.max(last.until, performance.now() + REACTION_MS)
}

/** A slow answer changes or removes the tapped button long after the tap. */
function noteChangesOf({ control, label }: Tap) {
  let shown: string | undefined = label
  const check = () => {
    // A dialog that closes is first hidden, and removed only later.
    const isGone = control && !control.getClientRects().length
    const now = isGone ? undefined : labelOf(control)
    if (now !== shown && now !== label) noteScreenChange()
    shown = now
  }
  const labels = new MutationObserver(check)
  // This also reports an element that is removed.
  const sizes = new ResizeObserver(check)
  // A link inside a text has no size that could be observed.
  let box = control
  while (box?.parentElement && getComputedStyle(box).display === 'inline') box = box.parentElement
  if (box) {
    labels.observe(box, { subtree: true, childList: true, characterData: true, attributes: true })
    sizes.observe(box)
  }
  const stop = () => {
    labels.disconnect()
    sizes.disconnect()
  }
  return { check, stop }
}

/**
 * Drops the second tap of a double tap when it would act on something else than the first: the next card, what a
 * dialog covered, a dialog that has just opened, or a button that has changed its label. It still counts where it
 * hits the same control, as on a stepper, and where neither hits one, as on a map.
 */
export function dropStrayTaps() {
  let usesMouse = true
  let touchedAt = 0
  let pressed = false
  let dropped = false
  let changes: ReturnType<typeof noteChangesOf> | undefined

  function isStray({ target, clientX, clientY, detail }: MouseEvent): boolean {
    const element = target as Element
    // The observers report a change only with the next frame.
    changes?.check()
    if (ignoringTaps.value && element.closest('[aria-disabled=true]')) return true
    if (!last || Math.hypot(clientX - last.x, clientY - last.y) > DOUBLE_TAP_PX) return false
    const control = element.closest(CONTROLS)
    if (control === last.control && labelOf(control) === last.label) return false
    // A mouse counts its clicks itself, so that quick clicks of a script are not taken for double clicks.
    if (usesMouse) return detail > 1
    return touchedAt < last.until
  }

  const options = { capture: true }
  useEventListener(
    window,
    'pointerdown',
    ({ pointerType, timeStamp }) => {
      usesMouse = pointerType === 'mouse'
      // The click comes when the finger is lifted, and a busy phone handles both long after they have come.
      touchedAt = Math.min(timeStamp, performance.now())
    },
    options,
  )

  // A tap sends this too, just before its click. The backdrop of a dialog listens to it.
  useEventListener(
    window,
    'mousedown',
    (event) => {
      pressed = true
      dropped = isStray(event)
      if (dropped) event.stopPropagation()
    },
    options,
  )

  useEventListener(
    window,
    'click',
    (event) => {
      // The keyboard and scripts click without a press, and so does a label on its field.
      if (!pressed || !event.detail) return
      pressed = false
      if (dropped) {
        event.preventDefault()
        event.stopImmediatePropagation()
        // More taps may follow.
        return noteScreenChange()
      }
      const control = (event.target as Element).closest(CONTROLS)
      const at = performance.now()
      const until = at + DOUBLE_TAP_MS
      last = { x: event.clientX, y: event.clientY, at, control, label: labelOf(control), until }
      changes?.stop()
      changes = noteChangesOf(last)
    },
    options,
  )

  // A map would zoom in.
  useEventListener(window, 'dblclick', (event) => dropped && event.stopImmediatePropagation(), options)
}
