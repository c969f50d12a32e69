import DOMPurify from 'dompurify'
import { openable } from './openable'

// Other elements can press or pass for the app's controls.
const TAGS =
  'a address article aside b big blockquote body br caption center code col colgroup dd del div dl dt em figcaption ' +
  'figure font footer h1 h2 h3 h4 h5 h6 header hr html i img ins li main mark ol p pre s section small span strike ' +
  'strong sub sup table tbody td tfoot th thead tr tt u ul #text'

const ATTRIBUTES =
  'align alt bgcolor border cellpadding cellspacing color colspan dir face height href lang rowspan size src start ' +
  'style title type valign width'

// A few hundred elements inside each other can take the browser minutes, or crash it.
const TOO_DEEP = `body${'>*'.repeat(100)}`

// The browser takes milliseconds to make each of these, even where they never play.
const PLAYERS = /(?<=<\/?)(audio|video)\b/gi

// Laying out thousands of columns takes seconds.
const MOST_COLUMNS = 20

// Other styles can cover or load something, and each further box in columns doubles the time of the layout.
const HARMLESS_STYLE =
  /^(color|background-color|font-(family|size|style|weight)|text-(align|decoration.*)|padding-.+|border-(top|right|bottom|left)-\w+)$/

function keepHarmlessStyles(element: HTMLElement) {
  for (const property of Array.from(element.style)) {
    if (!HARMLESS_STYLE.test(property)) element.style.removeProperty(property)
  }
  if (!element.style.length) element.removeAttribute('style')
}

const HOST = /(?<![\p{L}\d./=?&%+-])(?:https?:\/\/)?((?:[\p{L}\d-]+\.)+\p{L}{2,})/giu

// What stands before the "@" of a mail address, and invisible characters, which could divide a name.
const NO_HOST = /(?<![/\w.+-])[\w.+-]+@|[\p{Cf}\p{DI}]/gu

/** The host that a link leads to, if the link's text names another. */
function hiddenHost(link: HTMLAnchorElement): string | undefined {
  const host = link.hostname || link.pathname.split('@').at(-1)!
  const text = link.textContent.normalize('NFKC').replace(NO_HOST, '').toLowerCase()
  const names = Array.from(text.matchAll(HOST), ([, name]) => name!.replace(/^www\./, ''))
  return names.some((name) => !`.${host}`.endsWith(`.${name}`)) ? host : undefined
}

const purify = DOMPurify()

purify.addHook('afterSanitizeAttributes', (node) => {
  const source = node.getAttribute('src')
  // Pictures can tell others that somebody has read the text.
  if (source && !source.startsWith('data:image/')) node.removeAttribute('src')
  if (node instanceof HTMLTableCellElement && node.colSpan > MOST_COLUMNS) node.removeAttribute('colspan')
  if (node.hasAttribute('style')) keepHarmlessStyles(node as HTMLElement)
  if (node instanceof HTMLAnchorElement && node.href) {
    // To the browser, a site without "https://" is a page of this app.
    node.href = openable(node.getAttribute('href')!) ?? node.href
    node.target = '_blank'
    node.rel = 'noopener noreferrer'
    const host = hiddenHost(node)
    if (host) node.after(' ', Object.assign(document.createElement('mark'), { textContent: host }))
  }
})

/** Markup from outside, made safe to show: nothing in it runs, and nothing is loaded for it. */
export function sanitise(markup: string) {
  const { body } = new DOMParser().parseFromString(markup.replace(PLAYERS, 'span'), 'text/html')
  for (const element of body.querySelectorAll(TOO_DEEP)) element.replaceWith(element.textContent)
  return purify.sanitize(body, {
    ALLOWED_TAGS: TAGS.split(' '),
    ALLOWED_ATTR: ATTRIBUTES.split(' '),
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
  })
}

/** Markup made safe for its author to edit: nothing in it runs, but its pictures and styles stay. */
export const withoutScripts = (markup: string) =>
  DOMPurify.sanitize(markup, { ADD_ATTR: ['target'], FORCE_BODY: true })

/** The same for the body of a pasted page. It returns nodes, since changing a cleaned text can make it unsafe. */
export const pastedWithoutScripts = (markup: string) =>
  DOMPurify.sanitize(markup, { ADD_ATTR: ['target'], RETURN_DOM_FRAGMENT: true })
