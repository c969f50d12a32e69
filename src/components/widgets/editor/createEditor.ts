import { Jodit } from 'jodit'
import styles from 'jodit/es2021/jodit.min.css?inline'
import 'jodit/esm/plugins/clean-html/clean-html.js'
import 'jodit/esm/plugins/paste/paste.js'
import 'jodit/esm/plugins/source/source.js'
import { holdPressed } from '@/composables/holdPressed'
import { addStyleSheet } from '@/utils/addStyleSheet'
import { openable } from '@/utils/openable'
import { pastedWithoutScripts, withoutScripts } from '@/utils/sanitise'
import { embeddedPages } from './embeddedPages'

addStyleSheet(styles)
// In high contrast, icons and texts suit the colours of their buttons, and pop-ups have an edge.
addStyleSheet(`@media (forced-colors: active) {
  :root { --jd-color-icon: currentcolor; }
  .jodit-popup__content { border: 1px solid; }
  .jodit-ui-button__text { --jd-color-background-default: transparent; }
}`)

const BUTTONS = ['source', 'bold', 'italic', 'underline', 'paragraph', 'ul', 'ol', 'link', 'image', 'undo']

const EMBEDDED_PAGE = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" width="200" height="60">
    <rect width="100%" height="100%" rx="6" fill="#ddd"/>
    <text x="50%" y="50%" text-anchor="middle" dominant-baseline="middle" font-family="sans-serif">Embedded page</text>
  </svg>`,
)}`

const CONTENT_STYLE = `
  html { height: 100%; }
  body { box-sizing: border-box; min-height: 100%; margin: 0; padding: 0.75rem; outline: none;
    font: 16px/1.5 system-ui, sans-serif; overflow-wrap: anywhere; }
  p { margin: 0 0 1rem; }
  img { max-width: 100%; }
  img[data-embedded] { content: url('${EMBEDDED_PAGE}'); }
  /* An invisible one could cover the text. */
  button, input, select, textarea { pointer-events: none !important; }`

/** Browsers don't follow most links in a text that is being edited, but they do follow those in a drawing. */
function ignoreLinks(event: Event) {
  if ((event.target as Element).closest('[*|href]')) event.preventDefault()
}

/** Replaces an element with an empty editor. This module is large: import it on demand. */
export function createEditor(element: HTMLElement, { label, height }: { label: string; height: number }) {
  const editor = Jodit.make(element, {
    height,
    // With a minimum, the text would not fill its frame, and a click below it gave no cursor.
    minHeight: 0,
    // By default Tab skips the text.
    tabIndex: 0,
    language: 'en',
    buttons: BUTTONS,
    toolbarAdaptive: false,
    statusbar: false,
    showPlaceholder: false,
    askBeforePasteHTML: false,
    // In a frame, the text's styles and the app's don't affect each other.
    iframe: true,
    // No form in the text can be sent, and no link can replace the app. WebKit needs the scripts for our listeners.
    iframeSandbox: 'allow-same-origin allow-scripts',
    iframeTitle: label,
    iframeStyle: '',
    // By default the source view downloads its scripts from another site.
    sourceEditor: 'area',
    beautifyHTML: false,
    cleanHTML: { sanitizer: withoutScripts, replaceOldTags: false, removeEmptyElements: false },
    // The library inserts what is pasted or dropped before it cleans it, by when its handlers have run.
    events: { beforePasteInsert: pastedWithoutScripts },
  })

  addStyleSheet(CONTENT_STYLE, editor.editorDocument)

  const { hide, restore } = embeddedPages()
  editor.events.on('beforeSetValueToEditor', (value?: string) => value && hide(value))
  editor.events.on('afterGetValueFromEditor', (got: { value: string }) => {
    got.value = restore(got.value)
  })
  // Otherwise the address would go into the text, and Tab to the button behind it.
  editor.events.on('afterOpenPopup', ({ container }: { container: HTMLElement }) => {
    const field = container.querySelector<HTMLElement>('input[type=text], input[type=url]')
    field?.focus()
    // The library would give the focus to the toolbar's button, which the next space presses.
    field?.addEventListener('keydown', ({ key }) => key === 'Escape' && editor.s.focus())
  })
  editor.events.on('applyLink', (_: Jodit, link: HTMLAnchorElement) => {
    const typed = link.getAttribute('href')!
    link.setAttribute('href', openable(typed) ?? typed)
  })
  editor.editorDocument.addEventListener('click', ignoreLinks, true)
  holdPressed(editor.editorWindow)
  return editor
}
