import { useMe } from '@/composables/useMe'
import { logFailure } from '@/utils/logFailure'

/**
 * For a post that the server refuses: it does so too when somebody has just lost their role in its community. Returns a
 * function that resolves to what to tell them then.
 */
export function useLostRole() {
  const { amAModOn, fetchMe, supportOrAdmin } = useMe()

  return async function describeLoss(groupid?: number): Promise<string | undefined> {
    if (!groupid || supportOrAdmin.value) return undefined
    await fetchMe(['groups'], true).catch(logFailure('Roles not read again'))
    return amAModOn(groupid) ? undefined : "You don't moderate this post's community any more."
  }
}
