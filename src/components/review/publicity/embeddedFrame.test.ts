/*
 * Checks which attributes survive when foreign frame markup is rebuilt, and which markup yields no
 * frame.
 */
import { expect, it } from 'vitest'
import { embeddedFrame } from './embeddedFrame'

it('takes only the address and the size from the markup', () => {
  const markup =
    '<iframe src="https://social.test/1" width="300" height="200" sandbox="allow-same-origin" onload="steal()"></iframe>'
  expect(embeddedFrame(markup)).toEqual({
    sandbox: 'allow-scripts allow-popups',
    src: 'https://social.test/1',
    width: 300,
    height: 200,
  })
})

// An empty `sandbox` applies every restriction, scripts included.
it('allows inline content nothing', () => {
  expect(embeddedFrame('<iframe srcdoc="Hello"></iframe>')).toMatchObject({ sandbox: '', srcdoc: 'Hello' })
})

it.each([
  '<iframe src="javascript:void 0"></iframe>',
  '<iframe src="/settings"></iframe>',
  '<p>No frame</p>',
])('shows nothing for %s', (markup) => {
  expect(embeddedFrame(markup)).toBeUndefined()
})
