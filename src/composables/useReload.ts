import { useConfirm } from './useConfirm'

let hasText = () => false

/** Tells how to find out whether a reload would lose something typed. */
export function watchReloads(check: () => boolean) {
  hasText = check
}

/** Returns a function that loads the app anew, after a question if something typed would be lost. */
export function useReload() {
  const { confirm } = useConfirm()
  return async () => {
    const question = {
      title: 'Discard your changes?',
      message: 'You have typed something that is not sent yet.',
      ok: 'Discard',
      danger: true,
    }
    if (!hasText() || (await confirm(question))) location.reload()
  }
}
