import {
  computed,
  ref,
  shallowReactive,
  type Component,
  type InjectionKey,
  type MaybeRefOrGetter,
  type Ref,
} from 'vue'

// A closed dialog stays mounted while it fades.
const FADE_MS = 300

/** One opening of a dialog, from the request for its code until it is unmounted. */
export interface Dialog {
  id: number
  props: MaybeRefOrGetter<object>
  visible: Ref<boolean>
  /** Its main action is running. */
  busy: Ref<boolean>
  result: Promise<unknown>
  mount: (component: Component) => void
  /** Without a result it counts as dismissed. Only the first result counts. */
  close: (result?: unknown) => void
  /** Unmounts it at once. */
  remove: () => void
}

export const DIALOG: InjectionKey<Dialog> = Symbol('dialog')

/** What `DialogHost` draws, the topmost last. */
export const mountedDialogs = shallowReactive(new Map<Dialog, Component>())

export const isDialogOpen = computed(() => [...mountedDialogs.keys()].some(({ visible }) => visible.value))

let lastId = 0

export function createDialog(props: Dialog['props']): Dialog {
  const visible = ref(true)
  const busy = ref(false)
  let resolve: (result?: unknown) => void

  const dialog: Dialog = {
    id: ++lastId,
    props,
    visible,
    busy,
    result: new Promise((settle) => (resolve = settle)),
    mount(component) {
      if (visible.value) mountedDialogs.set(dialog, component)
    },
    close(result) {
      visible.value = false
      // When it is dismissed during its action, the opener still gets the outcome of that action.
      if (result === undefined && busy.value) return
      resolve(result)
      setTimeout(dialog.remove, FADE_MS)
    },
    remove() {
      visible.value = false
      mountedDialogs.delete(dialog)
      resolve()
    },
  }
  return dialog
}
