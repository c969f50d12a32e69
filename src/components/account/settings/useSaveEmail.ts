import { useDialog } from '@/composables/useDialog'
import { useAccountStore } from '@/store/account'
import { EMAIL_SENT } from '@/store/auth'

/** Changes one's email address. A new address counts only after a link in a mail to it has been followed. */
export function useSaveEmail() {
  const account = useAccountStore()
  const checkMailbox = useDialog(() => import('./EmailConfirmModal.vue'))

  async function saveEmail(email: string) {
    const { ret } = await account.saveEmail({ email })
    if (ret === EMAIL_SENT) void checkMailbox.open()
  }

  return { saveEmail }
}
