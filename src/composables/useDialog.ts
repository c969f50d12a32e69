import { computed, inject, onScopeDispose, shallowRef, type Component, type MaybeRefOrGetter } from 'vue'
import { logFailure } from '@/utils/logFailure'
import { DIALOG, showDialog, type Dialog } from './dialogs'
import { useKeepMounted } from './useKeepMounted'
import { SHOWN } from './useShown'

type PropsOf<C> = C extends new () => { $props: infer Props } ? Props : never

/** What the dialog's `done` event carries; `true` for a dialog that has no more to tell. */
type ResultOf<C> = 'onDone' extends keyof PropsOf<C>
  ? NonNullable<PropsOf<C>['onDone']> extends (...args: [infer Result]) => unknown
    ? unknown extends Result
      ? true
      : Result
    : true
  : true

export interface DialogOptions {
  /** It stays open when the component that has opened it unmounts. */
  outlivesOpener?: boolean
  /** What a dialog that opens by itself waits for, once its code is there. */
  ready?: () => Promise<unknown>
}

type OpenArguments<Props> = object extends Props
  ? [props?: MaybeRefOrGetter<Props>]
  : [props: MaybeRefOrGetter<Props>]

/**
 * A dialog that is loaded on demand. Closing it keeps what was typed in it until it is sent: the next `open` for the same
 * record shows it again. It closes when its opener unmounts, unless something is typed or being sent in it, or with
 * `outlivesOpener`.
 *
 *     const ban = useDialog(() => import('./ModBanMemberConfirmModal.vue'))
 *     if (await ban.open({ userid, groupid })) ...
 */
export function useDialog<C extends Component>(
  load: () => Promise<{ default: C }>,
  { outlivesOpener = false, ready }: DialogOptions = {},
) {
  const loading = shallowRef(false)
  const current = shallowRef<Dialog>()
  const latest = shallowRef<Dialog>()
  const isOpen = computed(() => loading.value || !!current.value)
  const openerShown = inject(SHOWN, undefined)
  // A dialog that was dismissed during its action may still have to ask something.
  const isInDialog = !!inject(DIALOG, undefined)
  let disposed = false
  /** What a page has begun must not open a dialog over the next one. */
  const isGone = () => disposed || (openerShown?.value === false && !isInDialog && !outlivesOpener)

  // A card whose dialog was closed with typed text is the way back to it.
  useKeepMounted(() => isOpen.value || !!latest.value?.edited.value)
  onScopeDispose(() => {
    disposed = !outlivesOpener
    if (!current.value) return
    const { edited, busy, isStranded, remove } = current.value
    if (outlivesOpener || edited.value || busy.value) isStranded.value = true
    else remove()
  })

  /**
   * Resolves to the dialog's result, or to `undefined` if it was dismissed, is open already or could not be
   * loaded. Pass a getter for props that change while it is open.
   */
  async function open(...[props]: OpenArguments<PropsOf<C>>) {
    // It may have been closed while its action runs.
    if (current.value) current.value.visible.value = current.value.drawn.value = true
    if (isOpen.value || isGone()) return undefined
    loading.value = true
    // Not every browser knows whether somebody has pressed something in the last seconds.
    const isUnasked = !!ready || navigator.userActivation?.isActive === false
    const component = await load().catch(logFailure('Dialog not loaded'))
    await ready?.()
    loading.value = false
    if (!component || isGone()) return undefined
    const { dialog, result } = showDialog(component.default, props ?? {})
    Object.assign(dialog, { openerShown, isUnasked })
    current.value = latest.value = dialog
    return (await result.finally(() => (current.value = undefined))) as ResultOf<C> | undefined
  }

  return { open, isOpen, close: () => current.value?.close() }
}
