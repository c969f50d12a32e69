/*
 * Looks for controls that somebody could not read or press, at several window and text sizes. For
 * a screen, layoutFaults sets the viewport and the root font size, waits until transitions have
 * ended, and runs findFaults in the page. That gathers its sentences in a set, so one fault found
 * twice is told once, and the caller puts the screen in front of them. Playwright sends findFaults
 * to the browser as source text, so it can use only what it declares itself or the browser has.
 * The last screen's size and text stay in force afterwards.
 */
import type { Page } from '@playwright/test'

/** Runs in the page. Scrolls to each control in turn, as somebody does who wants to press it. */
function findFaults(within: string) {
  const CONTROLS =
    'button, a.btn, a.bar-entry, a.nav-link, summary, [role=button], [role=tab], input, select, textarea'
  const TYPED_OR_CHOSEN = 'input:not([type=checkbox], [type=radio], [type=range]), select, textarea'
  const PHONE_WIDTH = 768
  const MAX_ALIKE = 3
  // A hyphen ends a word: "sign-in" is checked as "sign" and "in", and may break between them.
  const WORD = /[\p{L}\p{N}'’]+/gu
  const faults = new Set<string>()

  const nameOf = (control: Element) =>
    (control.textContent.trim() || control.getAttribute('aria-label') || control.outerHTML)
      .replace(/\s+/g, ' ')
      .slice(0, 80)

  function checkWords(control: Element) {
    const box = control.getBoundingClientRect()
    const texts = document.createTreeWalker(control, NodeFilter.SHOW_TEXT)
    const range = document.createRange()
    while (texts.nextNode()) {
      const text = texts.currentNode as Text
      const parent = text.parentElement!
      // Words for screen readers only, and those that end in an ellipsis on purpose.
      if (parent.closest('.visually-hidden, option, svg, .text-truncate')) continue
      if (getComputedStyle(parent).clipPath !== 'none' || !parent.checkVisibility()) continue
      for (const { 0: word, index } of text.data.matchAll(WORD)) {
        range.setStart(text, index)
        range.setEnd(text, index + word.length)
        const lines = [...range.getClientRects()].filter(({ width }) => width > 0)
        // Pieces on one line share a top, so two different tops mean that the word wraps in the
        // middle. Rounding lets 100.2 and 100.4 count as one line.
        if (new Set(lines.map(({ top }) => Math.round(top))).size > 1)
          faults.add(`"${word}" is split in "${nameOf(control)}"`)
        const { left, right, top, bottom } = range.getBoundingClientRect()
        // With a right edge at 110, a word that reaches 110.8 passes and one that reaches 111.5 is
        // a fault. Above and below, 3 pixels are allowed.
        const sticksOut =
          left < box.left - 1 || right > box.right + 1 || top < box.top - 3 || bottom > box.bottom + 3
        if (sticksOut) faults.add(`"${word}" sticks out of "${nameOf(control)}"`)
      }
    }
  }

  function checkReach(control: Element) {
    // elementFromPoint counts from the window's corner and finds nothing outside it, so the
    // control must be in view, and at rest, before it is measured.
    control.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
    const { left, top, width, height } = control.getBoundingClientRect()
    // On a control 200 pixels wide, these are the points 40, 100 and 160 pixels from its left
    // edge, at half its height.
    for (const share of [0.2, 0.5, 0.8]) {
      const found = document.elementFromPoint(left + width * share, top + height / 2)
      if (
        found &&
        (control.contains(found) || found.contains(control) || found.closest('label')?.control === control)
      )
        continue
      const what = found
        ? `<${found.tagName.toLowerCase()} class="${found.getAttribute('class') ?? ''}">`
        : 'the edge of the screen'
      faults.add(`${what} covers "${nameOf(control)}"`)
      return
    }
  }

  function checkZoom(control: Element) {
    if (innerWidth >= PHONE_WIDTH || !control.matches(TYPED_OR_CHOSEN)) return
    const size = parseFloat(getComputedStyle(control).fontSize)
    if (size < 16) faults.add(`an iPhone zooms in on the letters of ${size} pixels in "${nameOf(control)}"`)
  }

  // checkReach scrolls the page, so the position is kept here and restored after the loop.
  const place = scrollY
  // The cards of a list have the same buttons, of which the first few are enough.
  const seen = new Map<string, number>()
  for (const control of document.querySelector(within)!.querySelectorAll(CONTROLS)) {
    const isShown = control.checkVisibility({ opacityProperty: true, visibilityProperty: true })
    if (!isShown || control.closest('[inert], .leaflet-map-pane, [class*=visually-hidden]')) continue
    // elementFromPoint passes over such a control, and checkReach could blame whatever lies behind
    // it.
    if (getComputedStyle(control).pointerEvents === 'none') continue
    const kind = `${control.className} ${nameOf(control)}`
    const times = seen.get(kind) ?? 0
    seen.set(kind, times + 1)
    if (times >= MAX_ALIKE) continue
    checkWords(control)
    checkReach(control)
    checkZoom(control)
  }
  scrollTo({ top: place, behavior: 'instant' })
  const { scrollWidth, clientWidth } = document.documentElement
  if (scrollWidth > clientWidth) faults.add(`the page is ${scrollWidth - clientWidth} pixels too wide`)
  return [...faults]
}

export interface Screen {
  width: number
  height: number
  /** In percent. */
  text: number
}

/** What keeps somebody from reading or pressing a control, on each of the screens. */
export async function layoutFaults(page: Page, screens: Screen[], within = 'body') {
  // With reduced motion, a new text size would reach the inner elements many frames later.
  await page.emulateMedia({ reducedMotion: 'no-preference' })
  const faults: string[] = []
  for (const { width, height, text } of screens) {
    await page.setViewportSize({ width, height })
    await page.evaluate(async (size) => {
      document.documentElement.style.fontSize = `${size}%`
      const isMoving = () => document.getAnimations().some((one) => one instanceof CSSTransition)
      // A frame passes before the first look. Only transitions are waited for, as other animations
      // may run without end.
      do await new Promise(requestAnimationFrame)
      while (isMoving())
    }, text)
    const found = await page.evaluate(findFaults, within)
    faults.push(...found.map((fault) => `${width} x ${height}, text at ${text}%: ${fault}`))
  }
  return faults
}
