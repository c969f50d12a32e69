/*
 * Opens two dialogs against a mocked router, whose guards are kept in a set, and tries route
 * changes on them.
 */
import { expect, it, vi } from 'vitest'
import { createApp, effectScope } from 'vue'
import { useModal } from './useModal'

type Guard = (to: { path: string }) => boolean

/**
 * Hoisted because `vi.mock` moves above the imports, and its factory uses this set.
 */
const guards = vi.hoisted(() => new Set<Guard>())
vi.mock('vue-router', () => ({
  useRouter: () => ({
    beforeEach(guard: Guard) {
      guards.add(guard)
      return () => guards.delete(guard)
    },
  }),
}))

/**
 * Stops at the first refusal, so one attempt closes at most one dialog.
 */
const mayGo = (path: string) => [...guards].every((guard) => guard({ path }))

it('closes one dialog after the other on the way back, and then lets go', () => {
  const scope = effectScope()
  const [below, above] = scope.run(() => createApp({}).runWithContext(() => [useModal(), useModal()]))!
  below.show()
  above.show()
  expect(mayGo('/chats/5')).toBe(true)

  expect(mayGo('/tendrix')).toBe(false)
  expect([below.showModal.value, above.showModal.value]).toEqual([true, false])
  expect(mayGo('/tendrix')).toBe(false)
  expect(mayGo('/tendrix')).toBe(true)

  // A dialog that goes with its screen holds nobody back.
  above.show()
  // Disposal takes out the guards as well as the open entry.
  scope.stop()
  expect(mayGo('/tendrix')).toBe(true)
})
