/*
 * Mounts a page that uses the arrival dialog for a user whose communities come later, and checks
 * that the question waits for them.
 */
import { expect, it } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import type { MyGroup } from '@/records/group'
import { useAuthStore } from '@/store/auth'
import { useMiscStore } from '@/store/misc'
import { settle, showModerator } from '@/testing/screens'
import { useArrivalDialog } from './useArrivalDialog'

const Page = defineComponent({ setup: () => useArrivalDialog(() => true), render: () => null })

it('waits for the communities before it looks for one to ask about', async () => {
  const arrived = ref(false)
  showModerator(
    defineComponent(() => () => arrived.value && h(Page)),
    {},
  )
  const auth = useAuthStore()
  auth.setUser({ id: 2, displayname: 'Bashir Reed' })
  arrived.value = true
  await settle()
  // With no communities known, no ask may be noted: `mayAsk` would then hold back the real
  // question for a week.
  expect(useMiscStore().get('lastaffiliationask')).toBeUndefined()

  // The communities arrive while the page is already open, so the dialog has to react to them and
  // not just look once.
  auth.keepParts({ groups: [{ id: 1, nameshort: 'Ashcombe', type: 'Trovana', role: 'Owner' } as MyGroup] })
  await settle()
  expect(document.body.textContent).toContain('Please confirm affiliation for Ashcombe')
  expect(document.body.textContent).not.toContain('cake')
})
