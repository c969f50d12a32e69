import type { NewAlert } from '@/api/AlertAPI'
import { isBlank } from '@/utils/rules'

export const emptyAlertDraft = () => ({
  from: '',
  /** Negative for all groups. */
  groupid: null as number | null,
  tryhard: false,
  askclick: false,
  subject: '',
  text: '',
  html: '',
})

export type AlertDraft = ReturnType<typeof emptyAlertDraft>

/** An editor that was used and emptied still holds an empty paragraph. */
function showsNothing(markup: string) {
  const { body } = new DOMParser().parseFromString(markup, 'text/html')
  return isBlank(body.textContent) && !body.querySelector('img')
}

/** The alert to send, or nothing while a required field is empty. */
export function alertOf({
  from,
  groupid,
  tryhard,
  askclick,
  subject,
  text,
  html,
}: AlertDraft): NewAlert | undefined {
  if (!groupid || [from, subject, text].some(isBlank)) return undefined

  return {
    from,
    groupid: groupid > 0 ? groupid : 'AllTrovana',
    subject,
    text,
    html: showsNothing(html) ? undefined : html,
    askclick: askclick ? 1 : 0,
    tryhard: tryhard ? 1 : 0,
  }
}
