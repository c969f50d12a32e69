/*
 * Mounts the mail view with generated sources to check its limits: very deep nesting, and very
 * long text.
 */
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import MailView from './MailView.vue'

/**
 * Each level opens a boundary of its own, b0x, b1x and so on, and none is ever closed. The plain
 * text sits in the innermost part.
 */
const nested = (depth: number) =>
  Array.from(
    { length: depth },
    (_, n) => `Content-Type: multipart/mixed; boundary="b${n}x"\n\n--b${n}x\n`,
  ).join('') + 'Content-Type: text/plain\n\nFour chairs\n'

it.each([
  [3, 'Four chairs'],
  [300, 'You can still read it under Raw Message Source'],
])('shows a mail whose parts are nested %i deep, or says that it cannot', async (depth, text) => {
  const view = mount(MailView, { props: { source: nested(depth) } })
  await vi.waitFor(() => expect(view.text()).toContain(text), { timeout: 10_000 })
})

it.each([
  [1000, false],
  [200_000, true],
])('says whether it shows only the beginning of a mail of %i characters', (length, cut) => {
  // Read right after mounting, so the notice has to be in the first render.
  const view = mount(MailView, { props: { source: `Subject: Chairs\n\n${'a'.repeat(length)}` } })
  expect(view.text().includes('only its beginning')).toBe(cut)
})
