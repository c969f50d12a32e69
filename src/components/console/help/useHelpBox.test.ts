/*
 * Checks that boxes with the same id share one state, and that another id is left alone.
 */
import { expect, it } from 'vitest'
import { useMiscStore } from '@/store/misc'
import { useFakeApi } from '@/testing/stores'
import { useHelpBox } from './useHelpBox'

it('hides one box and no other, and shows it again', () => {
  useFakeApi({})
  const related = useHelpBox('related')
  related.toggleHelp()
  expect([related.showHelp.value, useHelpBox('related').showHelp.value]).toEqual([false, false])
  expect(useHelpBox('feedback').showHelp.value).toBe(true)

  related.toggleHelp()
  expect(related.showHelp.value).toBe(true)
  // The stored value says whether the help is hidden, so a visible box is stored as false.
  expect(useMiscStore().get('help-related')).toBe(false)
})
