let lastId = 0

/** Puts the focus at the start of a page, a card or a chat. Screen readers call it by its name or its first heading. */
export function focusStart(area: HTMLElement, options?: FocusOptions) {
  area.tabIndex = -1
  const heading = area.querySelector('h1') ?? area.querySelector('h2, h3, h4')
  if (heading && !area.ariaLabel) {
    heading.id ||= `heading-${++lastId}`
    if (area.tagName === 'DIV') area.role = 'group'
    area.setAttribute('aria-labelledby', heading.id)
  }
  area.focus(options)
}

const WAIT_MS = 50
const MAX_WAITS = 20
export const TEXT_FIELDS = 'input, textarea, [contenteditable=true]'

/** Goes on at an area, once a dialog that is closing has given the focus back. Somebody who types is left alone. */
export function passFocusTo(area: HTMLElement, waits = 0) {
  const isCovered = [...document.querySelectorAll('.modal')].some((dialog) => dialog.getClientRects().length)
  if (!isCovered) {
    if (!document.activeElement?.matches(TEXT_FIELDS)) focusStart(area, { preventScroll: true })
  } else if (waits < MAX_WAITS) setTimeout(passFocusTo, WAIT_MS, area, waits + 1)
}
