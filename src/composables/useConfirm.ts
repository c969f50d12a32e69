import { useDialog } from './useDialog'

export interface Question {
  /** Says what is about to happen, and to what. */
  title: string
  /** A list makes one paragraph of each text. */
  message?: string | (string | { strong: string })[]
  /** The label of the button that says yes. */
  ok?: string
  /** For what can't be undone. */
  danger?: boolean
}

/** Before something is thrown away that was typed or drawn. */
export const DISCARD: Question = { title: 'Discard your changes?', ok: 'Discard', danger: true }

/** Asks for confirmation: `if (await confirm({ title: 'Delete this post?', danger: true })) ...` */
export function useConfirm() {
  // eslint-disable-next-line no-restricted-syntax -- Every layer that can ask a question shares this dialog.
  const dialog = useDialog(() => import('@/components/widgets/dialog/ConfirmModal.vue'))
  return { confirm: async (question: Question) => !!(await dialog.open(question)) }
}
