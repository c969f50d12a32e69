import { isOutcomeUnknown } from '@/api/errors'
import { showToast } from '@/utils/toasts'

/**
 * Sends a report of which nothing shows afterwards. Nobody could check whether one without an answer has arrived, so
 * it is not left for another press. Resolves to whether it has arrived for certain.
 */
export async function sendReport(request: Promise<unknown>) {
  try {
    await request
    return true
  } catch (error) {
    if (!isOutcomeUnknown(error)) throw error
    showToast({
      title: 'Probably sent',
      text: "The server's answer didn't arrive. If nothing happens within a few days, please send it again.",
      variant: 'info',
    })
    return false
  }
}
