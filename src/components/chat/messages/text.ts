import { EMAIL_REGEX, URL_REGEX } from '@/utils/constants'
import { twem } from '@/utils/emoji'

/** A stored text as it is shown: with its emoji, and at most one empty line between paragraphs. */
export const displayText = (stored?: string | null) =>
  twem(
    (stored ?? '')
      .replace(/\r\n?/g, '\n')
      .replace(/\n{3,}/g, '\n\n')
      .trim(),
  )

// Thousands of links block the page for seconds.
const MOST_MATCHES = 50

/** Cuts a text around what a pattern matches first: every second piece is a match. */
function cutAt(text: string, { source }: RegExp): string[] {
  const pattern = new RegExp(source, 'i')
  const pieces: string[] = []
  let rest = text
  // Each search sees only the rest, because an address can begin right behind another.
  while (pieces.length < 2 * MOST_MATCHES) {
    const found = pattern.exec(rest)
    if (!found) break
    pieces.push(rest.slice(0, found.index), found[0])
    rest = rest.slice(found.index + found[0].length)
  }
  return [...pieces, rest]
}

export const cutAtLinks = (text: string) => cutAt(text, URL_REGEX)
export const cutAtEmails = (text: string) => cutAt(text, EMAIL_REGEX)

const UK_CODE = '44'

/** Only the first number counts. A plus sign and two digits before a colon are a time zone. */
export function hasForeignNumber(text?: string | null): boolean {
  const code = /\+(\d\d)[^:]/.exec(text ?? '')?.[1]
  return !!code && code !== UK_CODE
}
