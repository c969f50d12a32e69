// @vitest-environment jsdom

import { expect, it } from 'vitest'
import { sanitise } from './sanitise'

it.each([
  ['<b>Hello</b>', '<b>Hello</b>'],
  ['<script>steal()</script>ok', 'ok'],
  ['<p onclick="steal()">ok</p>', '<p>ok</p>'],
  ['<img src="https://spy.test/1.gif" alt="cat">', '<img alt="cat">'],
  ['<p style="background:url(https://spy.test)">ok</p>', '<p>ok</p>'],
  ['<p style="background:u\\72l(https://spy.test)">ok</p>', '<p>ok</p>'],
  ['<p style="color: red">ok</p>', '<p style="color: red">ok</p>'],
  ['<form action="https://spy.test">ok</form>', 'ok'],
  ['<label for="v-1">ok</label>', 'ok'],
  ['<map name="m"><area shape="default" href="https://spy.test"></map>ok', 'ok'],
])('makes %s safe', (markup, safe) => expect(sanitise(markup)).toBe(safe))

it('opens links apart from the app, and only real ones', () => {
  expect(sanitise('<a href="https://a.test">a</a>')).toContain('rel="noopener noreferrer"')
  expect(sanitise('<a href="javascript:steal()">a</a>')).not.toContain('javascript')
})
