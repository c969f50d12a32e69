import {
  computed,
  ref,
  shallowReactive,
  shallowRef,
  toValue,
  type Component,
  type InjectionKey,
  type MaybeRefOrGetter,
  type Ref,
  type ShallowRef,
} from 'vue'

// A closed dialog stays mounted while it fades.
const FADE_MS = 300

type Props = MaybeRefOrGetter<object>

/** A dialog from its first opening until it is unmounted. One that holds typed text is only hidden when it is closed. */
export interface Dialog {
  id: number
  component: Component
  props: ShallowRef<Props>
  visible: Ref<boolean>
  /** It is on the page: it is visible, or fades. */
  drawn: Ref<boolean>
  /** Its main action is running. */
  busy: Ref<boolean>
  /** It holds something typed that is neither sent nor thrown away. */
  edited: Ref<boolean>
  /** The card that has opened it has left, so that it can't be opened again. */
  isStranded: Ref<boolean>
  /** Whether the page or dialog that has opened it is on show. The header, which is on every page, has none. */
  openerShown?: Readonly<Ref<boolean>>
  /** Nobody has pressed anything to open it. */
  isUnasked?: boolean
  /** Gives its result to whoever has opened it. Only the first counts. */
  settle: (result?: unknown) => void
  /** Without a result it counts as dismissed. */
  close: (result?: unknown) => void
  /** Unmounts it at once. */
  remove: () => void
}

export const DIALOG: InjectionKey<Dialog> = Symbol('dialog')

/** What `DialogHost` draws, the topmost last, with the records that each is about. */
export const mountedDialogs = shallowReactive(new Map<Dialog, string>())

/** The id in a dialog's props, or else those of the records there, and all plain values. */
function subjectOf(props: Props): string {
  const values = toValue(props)
  if ('id' in values && values.id) return String(values.id)
  const isPlain = (value: unknown) => !['object', 'function', 'undefined'].includes(typeof value)
  const identify = (value: unknown) => {
    if (!value || typeof value !== 'object') return isPlain(value) ? value : undefined
    const { id, userid } = value as { id?: number; userid?: number }
    // A list of members numbers its entries, so one may have the id of an entry for somebody else in another list.
    if (id && userid && userid !== id) return [id, userid]
    return id || Object.entries(value).filter(([, field]) => isPlain(field))
  }
  // A model is what is chosen in the dialog.
  const isModel = (name: string) => `onUpdate:${name}` in values
  return JSON.stringify(
    Object.entries(values).flatMap(([name, value]) => (isModel(name) ? [] : [[name, identify(value)]])),
  )
}

/** Names a dialog by its component and the records that it is about, which stay the same after a restart. */
export const nameOfDialog = (dialog: Dialog) =>
  `${(dialog.component as { __name?: string }).__name} ${mountedDialogs.get(dialog)}`

let lastId = 0

/**
 * Opens a dialog, and resolves to its result. One for the same records that was closed with typed text comes back as it
 * was left.
 */
export function showDialog(component: Component, props: Props) {
  const subject = subjectOf(props)
  const isLeft = ([dialog, about]: [Dialog, string]) =>
    dialog.component === component && about === subject && dialog.edited.value
  const dialog = [...mountedDialogs].find(isLeft)?.[0] ?? createDialog(component)
  dialog.props.value = props
  dialog.visible.value = dialog.drawn.value = true
  dialog.isStranded.value = false
  mountedDialogs.set(dialog, subject)
  return { dialog, result: new Promise<unknown>((resolve) => (dialog.settle = resolve)) }
}

function createDialog(component: Component): Dialog {
  const dialog: Dialog = {
    id: ++lastId,
    component,
    props: shallowRef({}),
    visible: ref(true),
    drawn: ref(true),
    busy: ref(false),
    edited: ref(false),
    isStranded: ref(false),
    settle: () => {},
    close(result) {
      dialog.visible.value = false
      setTimeout(() => !dialog.visible.value && (dialog.drawn.value = false), FADE_MS)
      // When it is dismissed during its action, the opener still gets the outcome of that action.
      if (result === undefined && dialog.busy.value) return
      dialog.settle(result)
      if (result !== undefined) dialog.edited.value = false
      if (!dialog.edited.value) setTimeout(dialog.remove, FADE_MS)
    },
    remove() {
      dialog.visible.value = false
      mountedDialogs.delete(dialog)
      dialog.settle()
    },
  }
  return dialog
}

export const isDialogOpen = computed(() => [...mountedDialogs.keys()].some(({ visible }) => visible.value))

/** Drops all dialogs and what was typed in them, because another person is at the app now. */
export const forgetDialogs = () => [...mountedDialogs.keys()].forEach((dialog) => dialog.remove())
