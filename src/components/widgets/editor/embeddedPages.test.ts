/*
 * Checks that whatever is hidden behind placeholders comes back character for character, for a
 * closed embed, a frame left open and a tag inside an attribute.
 */
import { expect, it } from 'vitest'
import { embeddedPages } from './embeddedPages'

it.each([
  '<p>Watch <IFRAME width=9 src=//a.test></iframe> and <embed src="https://b.test">.</p>',
  '<iframe src="https://a.test"/><p>A frame that is not closed takes in the rest.</p>',
  '<p title="<iframe></iframe>">Hello</p>',
])('replaces what is embedded in %s, and puts it back unchanged', (markup) => {
  const { hide, restore } = embeddedPages()
  const shown = hide(markup)
  expect(shown).not.toMatch(/iframe|embed /i)
  expect(restore(shown)).toBe(markup)
})
