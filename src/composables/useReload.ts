import { DISCARD, useConfirm } from './useConfirm'

let wouldLoseText = () => false

/** Sets the check whether a reload would lose something typed. */
export function checkBeforeReload(check: () => boolean) {
  wouldLoseText = check
}

/** Returns a function that loads the app anew, after a question if something typed would be lost. */
export function useReload() {
  const { confirm } = useConfirm()
  return async () => {
    const question = { ...DISCARD, message: 'You have typed something that is not sent yet.' }
    if (!wouldLoseText() || (await confirm(question))) location.reload()
  }
}
