/*
 * Checks how the picker combines a day input and a time select into one Date or null. A small
 * parent component holds the value, and both tests drive the two controls and read that value
 * after each step.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import DateTimePicker from './DateTimePicker.vue'

function show(defaultValue: string, earliest?: string) {
  const value = ref<Date | null>(null)
  // The inner function reads `value.value`, so each emitted date renders the picker again with it,
  // as v-model would.
  const picker = mount(
    defineComponent(
      () => () =>
        h(DateTimePicker, {
          label: 'Ends at:',
          defaultValue: new Date(defaultValue),
          earliest: earliest ? new Date(earliest) : undefined,
          modelValue: value.value,
          'onUpdate:modelValue': (date) => (value.value = date),
        }),
    ),
  )
  return { value, day: picker.get('input'), time: picker.get('select') }
}

it('gives the first day the default time, and keeps a picked time for other days', async () => {
  const { value, day, time } = show('2030-06-01T09:00')
  await day.setValue('2030-06-10')
  expect(value.value).toEqual(new Date('2030-06-10T09:00'))
  await time.setValue('14:30')
  await day.setValue('2030-06-11')
  expect(value.value).toEqual(new Date('2030-06-11T14:30'))
  await day.setValue('')
  expect(value.value).toBeNull()
})

it('waits for a time when the default is not allowed on that day', async () => {
  // On 10 June the default midnight comes before the earliest moment, 23:30, so the value stays
  // null until a time is picked.
  const { value, day, time } = show('2030-06-11T00:00', '2030-06-10T23:30')
  await day.setValue('2030-06-10')
  expect(value.value).toBeNull()
  expect(time.findAll('option:not([disabled])').map((option) => option.text())).toEqual(['23:30'])
  await time.setValue('23:30')
  expect(value.value).toEqual(new Date('2030-06-10T23:30'))
})
