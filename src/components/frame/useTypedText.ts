import { useEventListener } from '@vueuse/core'

// The drafts of chats and posts are stored, and a search or a date is quickly set again. Outside a form, a suggestion or
// a slider takes effect at once.
const TEXT_FIELDS =
  ':is(textarea, input:not([type=search], [type=date], [type=month], [type=checkbox], [type=radio]), [contenteditable=true])' +
  ':not([data-stored] *, :is([role=combobox], [type=range]):not(form *))'
const textOf = (field: Element) => ('value' in field ? String(field.value) : (field.textContent ?? '')).trim()

/**
 * Returns a function that finds the page on show, and returns another that tells whether that page holds unsent text,
 * also once it was left. A field holds some if somebody has typed in it, and it has another text than before, or none any
 * more. Once its form is sent, it counts as if nobody had typed in it, so that a link opens the page anew. A new photo
 * that is not saved yet counts as text.
 */
export function useTypedText(page: () => Element | undefined) {
  const typed = new WeakSet<Element>()
  const before = new WeakMap<Element, string>()
  useEventListener(document, ['focusin', 'beforeinput'], ({ target }) => {
    if (!typed.has(target as Element)) before.set(target as Element, textOf(target as Element))
  })
  useEventListener(document, 'input', ({ target }) => typed.add(target as Element))
  function forget({ target }: Event) {
    for (const field of (target as Element).querySelectorAll(TEXT_FIELDS)) typed.delete(field)
  }
  useEventListener(document, 'sent', forget)

  const hasNewText = (field: Element) => typed.has(field) && textOf(field) !== (before.get(field) ?? '')
  const holdsText = (part: Element) =>
    part.matches('[data-unsaved]') ||
    !!part.querySelector('[data-unsaved]') ||
    [...part.querySelectorAll(TEXT_FIELDS)].some(hasNewText)

  return () => {
    const parts = [...(page()?.children ?? [])]
    // A form may be sent only after its page was left, and so is out of the document.
    for (const part of parts) part.addEventListener('sent', forget)
    return () => parts.some(holdsText)
  }
}
