/*
 * Tests dialogs from opening to result: `useDialog` loads and opens them, `AppModal` shows them
 * and runs their action, and the browser's navigation closes them. Most tests open a small
 * counting dialog through an opener component and then press its buttons by their texts. `open`
 * gives a promise that settles when the dialog is done, so tests hold on to it and await it last.
 */
import { afterEach, expect, expectTypeOf, it, vi } from 'vitest'
import { defineComponent, h, ref, shallowReactive } from 'vue'
import { createRouter, createWebHistory } from 'vue-router'
import { NetworkError } from '@/api/errors'
import { closeDialogsOnNavigation } from '@/composables/useCloseOnNavigation'
import { useDialog } from '@/composables/useDialog'
import { CARD_PLACE } from '@/composables/useKeepMounted'
import { lost, press, settle, showModerator } from '@/testing/screens'
import { toasts } from '@/utils/toasts'
import AppModal from './AppModal.vue'

// The list of messages is shared by all tests, so what one leaves would be counted by the next.
afterEach(() => void toasts.splice(0))

/**
 * A dialog whose result is one more than `from`. With `save`, its action lasts until that promise
 * settles, and a failure keeps it from emitting `done`.
 */
const Counter = defineComponent({
  props: { from: { type: Number, required: true }, save: Function },
  emits: { done: (count: number) => count > 0 },
  setup(props, { emit }) {
    async function action() {
      await props.save?.()
      emit('done', props.from + 1)
    }
    return () => h(AppModal, { title: `From ${props.from}`, ok: 'Count', action })
  },
})

/**
 * `useDialog` is called in the setup of a component, so that the dialog belongs to it and ends
 * with it. `holders` is provided from above, to show whether the opener is being kept mounted.
 */
function mountOpener(load = async () => ({ default: Counter })) {
  const holders = shallowReactive(new Set<symbol>())
  let dialog!: ReturnType<typeof useDialog<typeof Counter>>
  const Opener = defineComponent(() => {
    dialog = useDialog(load)
    return () => null
  })
  const opener = showModerator({ provide: { [CARD_PLACE]: holders }, render: () => h(Opener) }, {})
  return { dialog, opener, holders }
}

const titles = () => [...document.querySelectorAll('.modal-title')].map((title) => title.textContent)

it('opens once for two calls, keeps its opener mounted, and resolves to the result', async () => {
  const { dialog, holders } = mountOpener()
  const first = dialog.open({ from: 1 })
  expectTypeOf(first).resolves.toEqualTypeOf<number | undefined>()
  // @ts-expect-error The required prop is missing.
  expect(await dialog.open({})).toBeUndefined()
  // The second call has already resolved to undefined, while the first is still waiting for its
  // dialog.
  await settle()
  expect(titles()).toEqual(['From 1'])
  expect(holders.size).toBe(1)

  await press('Count')
  expect(await first).toBe(2)
  // The hold must be given up with the result, or the opener would stay mounted for good.
  expect(holders.size).toBe(0)
})

it('goes with its opener', async () => {
  const { dialog, opener } = mountOpener()
  const result = dialog.open({ from: 1 })
  await settle()
  opener.unmount()
  // Whoever awaits the result must get an answer even when the opener is gone.
  expect(await result).toBeUndefined()
  await settle()
  expect(titles()).toEqual([])
})

it('can be opened again when its code could not be loaded', async () => {
  // The first load fails and later ones succeed, so a failed load must not be remembered.
  const { dialog } = mountOpener(vi.fn().mockRejectedValueOnce(lost).mockResolvedValue({ default: Counter }))
  vi.spyOn(console, 'log').mockImplementation(() => {})
  expect(await dialog.open({ from: 1 })).toBeUndefined()
  // Not awaited, because the promise would settle only once the dialog is closed.
  void dialog.open({ from: 2 })
  await settle()
  expect(titles()).toEqual(['From 2'])
})

// Each row gives the outcome, the error, the expected result and the number of messages.
it.each([
  ['succeeds', undefined, 2, 0],
  ['fails', new NetworkError(), undefined, 1],
])('reports an action that %s after the dialog was dismissed', async (_, error, expected, failures) => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  let finish!: () => void
  const save = vi.fn(
    () => new Promise((resolve, reject) => (finish = () => (error ? reject(error) : resolve(0)))),
  )
  const result = mountOpener().dialog.open({ from: 1, save })
  await settle()
  await press('Count')
  // The action is still running, so this second press must not start another.
  await press('Count')
  // Dismissing the dialog doesn't settle its result yet. That waits for the action, so a success
  // still gives 2, and a failure gives undefined and one message.
  await press('Close')
  finish()
  expect(await result).toBe(expected)
  expect(save).toHaveBeenCalledOnce()
  expect(toasts).toHaveLength(failures)
})

it('stays closed when its first frame comes after it was closed, and opens again', async () => {
  const frames: FrameRequestCallback[] = []
  // Frames are collected instead of run. `push` returns the new length, which serves as the number
  // of the request.
  const requestFrame = vi.spyOn(window, 'requestAnimationFrame').mockImplementation((run) => frames.push(run))
  const open = ref(true)
  const render = () =>
    h(AppModal, {
      title: 'Login',
      modelValue: open.value,
      'onUpdate:modelValue': (to) => (open.value = !!to),
    })
  showModerator({ render }, {})
  await settle()
  open.value = false
  await settle()
  // Restored before the late frames run, so that whatever they request in turn is carried out
  // normally.
  requestFrame.mockRestore()
  frames.forEach((run) => run(0))
  await settle()
  await vi.waitFor(() => expect(titles()).toEqual([]))

  open.value = true
  await vi.waitFor(() => expect(titles()).toEqual(['Login']))
})

it('closes the topmost dialog on Back, all of them on a link, and none for a corrected address', async () => {
  const router = createRouter({
    history: createWebHistory(),
    routes: [{ path: '/:all(.*)*', component: {} }],
  })
  // Must be in place before the dialogs open, since it is what closes them when the route changes.
  closeDialogsOnNavigation(router)
  await router.push('/first')
  // A second entry in the history gives Back somewhere to go.
  await router.push('/second')
  const dialogs = [mountOpener().dialog, mountOpener().dialog, mountOpener().dialog]
  // The index is passed as `from`, and the last dialog opened lies on top.
  dialogs.forEach((dialog, from) => void dialog.open({ from }))
  const open = () => dialogs.map(({ isOpen }) => isOpen.value)
  await settle()

  // Replacing the address adds no entry to the history, and the dialogs take no notice of it.
  await router.replace('/second/5')
  await settle()
  expect(open()).toEqual([true, true, true])

  router.back()
  // Back is used up by closing the last dialog, so the address stays the same.
  await vi.waitFor(() => expect(open()).toEqual([true, true, false]))
  await settle()
  expect(router.currentRoute.value.path).toBe('/second/5')

  // A link closes all the dialogs that are left and does lead to its page.
  await router.push('/third')
  await settle()
  expect(open()).toEqual([false, false, false])
  expect(router.currentRoute.value.path).toBe('/third')
})
