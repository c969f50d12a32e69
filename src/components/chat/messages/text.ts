import { EMAIL_REGEX, URL_REGEX } from '@/utils/constants'
import { twem } from '@/utils/emoji'
import { cutAt } from '@/utils/cutText'

/** A stored text as it is shown: with its emoji, and at most one empty line between paragraphs. */
export const displayText = (stored?: string | null) =>
  twem(
    (stored ?? '')
      .replace(/\r\n?/g, '\n')
      .replace(/\n{3,}/g, '\n\n')
      .trim(),
  )

/** Longer texts are folded. */
export const MAX_TEXT = 2000

export const cutAtLinks = (text: string) => cutAt(text, URL_REGEX)
export const cutAtEmails = (text: string) => cutAt(text, EMAIL_REGEX)

const UK_CODE = '44'

/** Only the first number counts. A plus sign and two digits before a colon are a time zone. */
export function hasForeignNumber(text?: string | null): boolean {
  const code = /\+(\d\d)[^:]/.exec(text ?? '')?.[1]
  return !!code && code !== UK_CODE
}
