import DOMPurify from 'dompurify'

const FORBIDDEN = [
  'style',
  'form',
  'input',
  'button',
  // A label can press any control of the app by its id.
  'label',
  'textarea',
  'select',
  'svg',
  'math',
  'video',
  'audio',
  'picture',
  'map',
  'area',
]

// Pictures and styles can load tracking resources. In CSS, a backslash escape can hide "url".
const OUTSIDE = /\\|url|image|src|cross-fade/i

const purify = DOMPurify()

purify.addHook('afterSanitizeAttributes', (node) => {
  const source = node.getAttribute('src')
  if (source && !source.startsWith('data:image/')) node.removeAttribute('src')
  node.removeAttribute('srcset')
  node.removeAttribute('background')
  if (OUTSIDE.test(node.getAttribute('style') ?? '')) node.removeAttribute('style')
  if (node.tagName === 'A') {
    node.setAttribute('target', '_blank')
    node.setAttribute('rel', 'noopener noreferrer')
  }
})

/** Markup from outside, made safe to show: nothing in it runs, and nothing is loaded for it. */
export const sanitise = (markup: string) => purify.sanitize(markup, { FORBID_TAGS: FORBIDDEN })

/** Markup made safe for its author to edit: nothing in it runs, but its pictures and styles stay. */
export const withoutScripts = (markup: string) =>
  DOMPurify.sanitize(markup, { ADD_ATTR: ['target'], FORCE_BODY: true })

/** The same for the body of a pasted page. It returns nodes, since changing a cleaned text can make it unsafe. */
export const pastedWithoutScripts = (markup: string) =>
  DOMPurify.sanitize(markup, { ADD_ATTR: ['target'], RETURN_DOM_FRAGMENT: true })
