// @vitest-environment jsdom

import { expect, it } from 'vitest'
import { sanitise } from './sanitise'

// A style is judged by its property name, not its value, so the `background` written with a CSS
// escape for the "r" of `url` goes like the plain one. Elements outside the list, such as `form`
// and `label`, lose their tags but leave their text.
it.each([
  ['<b>Hello</b>', '<b>Hello</b>'],
  ['<script>steal()</script>ok', 'ok'],
  ['<p onclick="steal()">ok</p>', '<p>ok</p>'],
  ['<img src="https://spy.test/1.gif" alt="cat">', '<img alt="cat">'],
  ['<p style="background:url(https://spy.test)">ok</p>', '<p>ok</p>'],
  ['<p style="background:u\\72l(https://spy.test)">ok</p>', '<p>ok</p>'],
  ['<p style="color: red">ok</p>', '<p style="color: red">ok</p>'],
  ['<p style="color: red; columns: 2; position: fixed">ok</p>', '<p style="color: red;">ok</p>'],
  ['<b class="btn" id="app" role="button" data-x="1" aria-label="Approve">ok</b>', '<b>ok</b>'],
  ['<form action="https://spy.test">ok</form>', 'ok'],
  ['<label for="v-1">ok</label>', 'ok'],
  ['<map name="m"><area shape="default" href="https://spy.test"></map>ok', 'ok'],
])('makes %s safe', (markup, safe) => expect(sanitise(markup)).toBe(safe))

it('opens links apart from the app, and only real ones', () => {
  expect(sanitise('<a href="https://a.test">a</a>')).toContain('rel="noopener noreferrer"')
  // The end of the pattern also shows that no host is added, since text and link name the same
  // one.
  expect(sanitise('<a href="a.test/rules">a.test</a>')).toMatch(
    /href="https:\/\/a.test\/rules"[^>]*>a.test<\/a>$/,
  )
  expect(sanitise('<a href="javascript:steal()">a</a>')).not.toContain('javascript')
})

// The invisible characters in the second and third text are dropped before the comparison, so both
// read as good.test. A link to a subdomain of the named host passes, and "e.g" names no host,
// because the last part needs two letters.
it.each([
  ['https://evil.test/good.test', 'www.good.test', 'evil.test'],
  ['https://evil.test', '<b>go</b>od&#x200b;.test', 'evil.test'],
  ['https://evil.test', 'good&#x34f;.test', 'evil.test'],
  ['https://good.test@evil.test/', 'https://good.test@evil.test/', 'evil.test'],
  ['mailto:jo@evil.test?subject=good.test', 'jo.lee@good.test', 'evil.test'],
  ['https://shop.good.test/a.html', 'https://good.test/a.html', undefined],
  ['mailto:jo.lee@good.test', 'jo.lee@good.test', undefined],
  ['https://evil.test', 'Press here, e.g. now', undefined],
])('shows beside a link to %s with the text %s the host %s', (address, text, host) => {
  const box = document.createElement('div')
  box.innerHTML = sanitise(`<a href="${address}">${text}</a>`)
  expect(box.querySelector('a + mark')?.textContent).toBe(host)
})
