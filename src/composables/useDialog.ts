import { computed, onScopeDispose, shallowRef, type Component, type MaybeRefOrGetter } from 'vue'
import { showFailure } from '@/utils/toasts'
import { createDialog, type Dialog } from './dialogs'
import { useKeepMounted } from './useKeepMounted'

type PropsOf<C> = C extends new () => { $props: infer Props } ? Props : never

/** What the dialog's `done` event carries; `true` for a dialog that has no more to tell. */
type ResultOf<C> = 'onDone' extends keyof PropsOf<C>
  ? NonNullable<PropsOf<C>['onDone']> extends (...args: [infer Result]) => unknown
    ? unknown extends Result
      ? true
      : Result
    : true
  : true

type OpenArguments<Props> = object extends Props
  ? [props?: MaybeRefOrGetter<Props>]
  : [props: MaybeRefOrGetter<Props>]

/**
 * A dialog that is loaded on demand, mounted afresh for each `open`, and closed when its opener unmounts.
 * With `outlivesOpener` it stays until it is closed or a link is followed.
 *
 *     const ban = useDialog(() => import('./ModBanMemberConfirmModal.vue'))
 *     if (await ban.open({ userid, groupid })) ...
 */
export function useDialog<C extends Component>(
  load: () => Promise<{ default: C }>,
  { outlivesOpener = false } = {},
) {
  const current = shallowRef<Dialog>()
  const isOpen = computed(() => !!current.value)
  let disposed = false

  useKeepMounted(isOpen)
  onScopeDispose(() => {
    if (outlivesOpener) return
    disposed = true
    current.value?.remove()
  })

  /**
   * Resolves to the dialog's result, or to `undefined` if it was dismissed, is open already or could not be
   * loaded. Pass a getter for props that change while it is open.
   */
  async function open(...[props]: OpenArguments<PropsOf<C>>) {
    if (current.value || disposed) return undefined
    const dialog = (current.value = createDialog(props ?? {}))
    load().then(
      (module) => dialog.mount(module.default),
      () => {
        showFailure()
        dialog.remove()
      },
    )
    const result = await dialog.result
    current.value = undefined
    return result as ResultOf<C> | undefined
  }

  return { open, isOpen, close: () => current.value?.close() }
}
