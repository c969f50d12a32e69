/*
 * Times two of the app's patterns on long, repetitive texts, where a regular expression that
 * backtracks can need time that grows much faster than the text.
 */
import { test } from '@playwright/test'
import { EMAIL_REGEX, SUBJECT_REGEX } from '../../src/utils/constants'
import { report } from './measure'
import { slowPhone } from './slowPhone'

const CASES: [string, RegExp, string][] = [
  ['a subject of 450 colons and 450 brackets', SUBJECT_REGEX, ':'.repeat(450) + '('.repeat(450)],
  ['a subject of 200,000 colons', SUBJECT_REGEX, ':'.repeat(200_000)],
  ['mail addresses in a word of 200,000 letters', EMAIL_REGEX, 'a'.repeat(200_000)],
  ['mail addresses in 200,000 quotation marks', EMAIL_REGEX, '"'.repeat(200_000)],
]

test("searching strangers' texts", async ({ page }) => {
  await slowPhone(page)
  for (const [what, pattern, text] of CASES) {
    // The pattern runs in the page, where the slowing applies. The clock is read right around
    // `test`, so sending 200,000 characters there isn't part of the figure.
    const time = await page.evaluate(
      ([pattern, text]) => {
        const start = performance.now()
        pattern.test(text)
        return performance.now() - start
      },
      [pattern, text] as const,
    )
    report(what, time, 'ms', 50)
  }
})
