/*
 * Checks whether a select keeps the focus after a choice, which depends on how the choice was
 * made.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { useFakeApi } from '@/testing/stores'
import SavedSelect from './SavedSelect.vue'

enableAutoUnmount(afterEach)
beforeEach(() => void useFakeApi({}))

it.each([
  ['gives up the focus after a choice by mouse', ['pointerdown'], false],
  ['keeps it after a choice by keys', ['pointerdown', 'keydown'], true],
])('%s', async (_, events, keeps) => {
  const options = ['Member', 'Owner'].map((value) => ({ value, text: value }))
  const props = { label: 'Role', value: 'Member', options, save: async () => {} }
  const list = mount(SavedSelect, { props, attachTo: document.body }).get('select')
  list.element.focus()
  // The second case also starts with the pointer, so what counts is the latest event before the
  // choice and not whether a pointer was used at all.
  for (const event of events) await list.trigger(event)
  await list.setValue('Owner')
  expect(document.activeElement === list.element).toBe(keeps)
})
