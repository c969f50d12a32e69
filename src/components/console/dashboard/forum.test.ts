/*
 * Checks how a forum post is shortened to a teaser, and that an answer which isn't a list of posts
 * gives none instead of throwing.
 */
import { expect, it } from 'vitest'
import { latestPosts, snippetOf } from './forum'

it.each([
  ['Hello > quoted', 'Hello ...'],
  ['x'.repeat(300), `${'x'.repeat(120)}...`],
  ['Tea &amp; cake\nfor 2 &lt; 3', 'Tea & cake for 2 < 3...'],
  ['[quote="Adam, post:1"]Who?[/quote] I can.', '"Who?" I can....'],
  ['![image|690x388](upload://leaflet.png) Ready', 'Ready...'],
  ['<img src=x onerror=alert(1)', '<img src=x onerror=alert(1)...'],
])('shows how "%s" begins', (raw, snippet) => {
  expect(snippetOf(raw)).toBe(snippet)
})

it.each([
  [JSON.stringify({ latest_posts: [1, 2, 3, 4, 5, 6, 7] }), 5],
  [JSON.stringify({ errors: ['Too many requests'] }), 0],
  ['null', 0],
  ['<html>Bad gateway</html>', 0],
])('finds the posts in %s', (json, count) => {
  expect(latestPosts(json)).toHaveLength(count)
})
