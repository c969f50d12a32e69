/*
 * Mounts the select with one choice remembered in the group store and another, or none, given by
 * the parent, and compares both once it has settled. The user, the groups 1 and 2 and the
 * remembered choice are in the stores before mounting.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { h, ref } from 'vue'
import type { MyGroup } from '@/records/group'
import type { Me } from '@/records/user'
import { useAuthStore } from '@/store/auth'
import { useGroupStore } from '@/store/group'
import { useFakeApi } from '@/testing/stores'
import GroupRememberSelect from './GroupRememberSelect.vue'

async function open(remembered: number, given: number | null) {
  const pinia = useFakeApi({})
  const auth = useAuthStore()
  auth.setUser({ id: 1, displayname: 'Sam', systemrole: 'Support' } as Me)
  auth.keepParts({ groups: [1, 2].map((id) => ({ id, namedisplay: `G${id}`, type: 'Trovana' }) as MyGroup) })
  const groups = useGroupStore()
  groups.remember({ id: 'editopportunity', val: remembered })

  const value = ref(given)
  const choose = (next: number | null) => (value.value = next)
  const props = { remember: 'editopportunity', systemwide: true, 'onUpdate:modelValue': choose } as const
  const wrapper = mount(() => h(GroupRememberSelect, { ...props, modelValue: value.value }), {
    global: { plugins: [pinia] },
  })
  await flushPromises()
  // The parent's value comes first in this pair, the remembered one second.
  return { wrapper, state: () => [value.value, groups.remembered('editopportunity')] }
}

// The systemwide choice is -2 and is restored though no group has that id. A parent's 1 wins over
// a remembered 2 without overwriting it. Group 9 is neither 1 nor 2, so it is not chosen and its
// memory is erased.
it.each([
  ['restores a group', 2, null, [2, 2]],
  ['restores the systemwide choice', -2, null, [-2, -2]],
  ["keeps the parent's value", 2, 1, [1, 2]],
  ['forgets a group that was left', 9, null, [null, undefined]],
])('%s', async (_, remembered, given, expected) => {
  expect((await open(remembered, given)).state()).toEqual(expected)
})

it('remembers a new choice', async () => {
  const { wrapper, state } = await open(2, null)
  // The option is picked by the text '1', but the parent and the store both get the number.
  await wrapper.get('select').setValue('1')
  expect(state()).toEqual([1, 1])
})
