/*
 * Runs one check per setup, five seconds after the page has opened. `ask` first consults the
 * stored time of the last question, then reads the member afresh and lets `aboutMeQuestion`
 * choose. The time is stored only once a dialog is open, so a check that ends early leaves the
 * next visit free to ask.
 */
import { useTimeoutFn } from '@vueuse/core'
import { useAboutMeDialog } from '@/components/account/profile/useAboutMeDialog'
import { isDialogOpen } from '@/composables/dialogs'
import { typingPause } from '@/composables/typingPause'
import { useMe } from '@/composables/useMe'
import { useMiscValue } from '@/composables/useMiscValue'
import { useShown } from '@/composables/useShown'
import type { Me } from '@/records/user'
import { dayjs } from '@/utils/dates'
import { logFailure } from '@/utils/logFailure'

const DELAY_MS = 5000
const ASK_EVERY_MS = 90 * 24 * 60 * 60 * 1000
const SETTLE_IN_DAYS = 7
const REVIEW_AFTER_MONTHS = 6

export function aboutMeQuestion({ added, aboutme }: Pick<Me, 'added' | 'aboutme'>) {
  // `diff` drops fractions: after 7 days and 23 hours it gives 7, which isn't enough; from day 8
  // it is.
  if (!aboutme?.text) return dayjs().diff(added, 'days') > SETTLE_IN_DAYS ? 'write' : undefined
  return dayjs().diff(aboutme.timestamp, 'months') >= REVIEW_AFTER_MONTHS ? 'review' : undefined
}

/** Now and then asks the member to write or review their introduction, a while after the page has opened. */
export function useAboutMePrompt() {
  const { me, fetchMe } = useMe()
  const shown = useShown()
  const lastAsked = useMiscValue('lastaboutmeask', 0)
  const dialog = useAboutMeDialog({ ready: typingPause })

  async function ask() {
    if (!shown.value || Date.now() - lastAsked.value <= ASK_EVERY_MS) return
    await fetchMe(['me', 'aboutme'], true)
    const question = me.value && aboutMeQuestion(me.value)
    // Somebody who is reading a post or typing is asked at their next visit.
    const busy = isDialogOpen.value || document.activeElement?.matches('input, textarea')
    if (!question || busy) return
    void dialog.open(question === 'review')
    // Looked at without awaiting `open`; a dialog that isn't open by now doesn't use up the 90
    // days.
    if (dialog.isOpen.value) lastAsked.value = Date.now()
  }

  useTimeoutFn(() => ask().catch(logFailure('Introduction not checked')), DELAY_MS)
}
