/*
 * Checks that a long text is cut short behind a button, and that pressing it shows the whole text.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import ReadMore from './ReadMore.vue'

// The limit is 80 characters: exactly 80 are shown whole, while 87 are folded. The text with 70
// line breaks has 81.
it.each([
  ['a short text', 'Two lamps', false],
  ['a text as long as is shown', 'a'.repeat(80), false],
  ['a longer one', `${'a'.repeat(80)}the end`, true],
  ['many empty lines', `Lamp${'\n'.repeat(70)}the end`, true],
])('folds what is too long: %s', async (_, text, folded) => {
  const wrapper = mount(ReadMore, { props: { text } })
  const button = wrapper.find('button')
  expect(button.exists()).toBe(folded)
  if (!folded) return expect(wrapper.text()).toBe(text)
  expect(wrapper.text()).not.toContain('the end')
  await button.trigger('click')
  expect(wrapper.text()).toBe(text)
})
