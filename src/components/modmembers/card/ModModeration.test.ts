/*
 * Checks that both selects for a member save without a further button, and that a refused choice
 * doesn't stay on the screen.
 */
import { expect, it, vi } from 'vitest'
import ModModeration from './ModModeration.vue'
import { lost, settle, showModerator } from '@/testing/screens'

it('saves a choice at once, and goes back when it is refused', async () => {
  const save = vi.fn().mockResolvedValue(undefined)
  const oscar = { id: 8, displayname: 'Oscar Finch', trustlevel: 'Basic' }
  const user = { save, fetch: vi.fn().mockResolvedValue(oscar) }
  const part = showModerator(ModModeration, { user: oscar, membership: { id: 1 } }, { user })
  const [status, trust] = part.findAll('select')
  expect(status!.element.value).toBe('MODERATED')

  // The first choice has no value of its own: it must reach the server as null, not as a text.
  trust!.element.selectedIndex = 0
  await trust!.trigger('change')
  await settle()
  expect(save).toHaveBeenLastCalledWith({ id: 8, groupid: 1, trustlevel: null })

  // The new status shows before the server has answered, and gives way to the old one after the
  // refusal.
  save.mockRejectedValue(lost)
  await status!.setValue('PROHIBITED')
  expect(status!.element.value).toBe('PROHIBITED')
  await settle()
  expect(status!.element.value).toBe('MODERATED')
})
