/*
 * Tests which addresses may be opened, and what typed text is turned into. No phone bridge is set
 * up, so `openLink` takes the browser's path through `window.open`.
 */
import { expect, it, vi } from 'vitest'
import { openable } from '@/utils/openable'
import { openLink } from './links'

it.each(['https://trovana.test/a', 'HTTP://trovana.test', ' https://trovana.test'])(
  'opens %s in a new window',
  async (address) => {
    const open = vi.spyOn(window, 'open').mockReturnValue(null)
    await openLink(address)
    expect(open).toHaveBeenCalledWith(address.trim(), '_blank', 'noopener')
  },
)

it.each([
  ['www.trovana.test/a?b', 'https://www.trovana.test/a?b'],
  ['trovana.test:8443/map', 'https://trovana.test:8443/map'],
  ['jo@trovana.test', 'mailto:jo@trovana.test'],
  ['07700 900123', undefined],
])('makes %s into %s', (typed, address) => expect(openable(typed)).toBe(address))

// `openLink` throws before it reaches either way of opening.
it.each(['javascript:alert(1)', 'java\nscript:alert(1)', 'data:text/html,x', 'file:///etc/passwd', '/chats'])(
  'does not open %s',
  async (address) => {
    const open = vi.spyOn(window, 'open')
    await expect(openLink(address)).rejects.toThrow("can't be opened")
    expect(open).not.toHaveBeenCalled()
  },
)
