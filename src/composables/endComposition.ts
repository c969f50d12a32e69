import { useEventListener } from '@vueuse/core'

function* ancestorsOf(element: Element) {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) yield parent
}

/**
 * A phone's keyboard composes each word until a space. When a button is pressed meanwhile, Chromium ends the word only after
 * the press has begun, and scrolls back to its field, so that the button leaves the finger and gets no click. So the word
 * ends here, before that, and what has scrolled is put back.
 */
export function endCompositionOnPress() {
  let field: HTMLElement | undefined

  useEventListener('compositionstart', ({ target }) => (field = target as HTMLElement))
  useEventListener('compositionend', () => (field = undefined))
  useEventListener('mousedown', (event) => {
    // A press that is prevented leaves the focus, and so the word, as it is.
    if (!field || event.defaultPrevented || field.contains(event.target as Node)) return
    const places = [...ancestorsOf(field)].map((box) => ({ box, top: box.scrollTop, left: box.scrollLeft }))
    field.blur()
    for (const { box, top, left } of places) box.scrollTo({ top, left, behavior: 'instant' })
  })
}
