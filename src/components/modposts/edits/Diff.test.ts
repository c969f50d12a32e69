/*
 * Checks that a long comparison starts folded and that its button brings out the rest.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import Diff from './Diff.vue'

it('folds a long text, and marks what was added and removed in all of it', async () => {
  const textOf = (first: string, last: string) => `${first}${'\n'.repeat(5000)}${last}`
  const wrapper = mount(Diff, { props: { old: textOf('Desk', 'black'), new: textOf('Sofa', 'green') } })
  const marked = (tag: string) => wrapper.findAll(tag).map((part) => part.text())
  // The last words lie 5000 line breaks further down, so their marks are missing until the text is
  // unfolded.
  expect([marked('del'), marked('ins')]).toEqual([['Desk'], ['Sofa']])

  await wrapper.get('button').trigger('click')
  expect([marked('del'), marked('ins')]).toEqual([
    ['Desk', 'black'],
    ['Sofa', 'green'],
  ])
})
