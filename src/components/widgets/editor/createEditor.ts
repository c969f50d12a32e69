import { Jodit } from 'jodit'
import styles from 'jodit/es2021/jodit.min.css?inline'
import 'jodit/esm/plugins/clean-html/clean-html.js'
import 'jodit/esm/plugins/paste/paste.js'
import 'jodit/esm/plugins/source/source.js'
import { addStyleSheet } from '@/utils/addStyleSheet'
import { pastedWithoutScripts, withoutScripts } from '@/utils/sanitise'

addStyleSheet(styles)

const BUTTONS = ['source', 'bold', 'italic', 'underline', 'paragraph', 'ul', 'ol', 'link', 'image', 'undo']

const CONTENT_STYLE = `
  html { height: 100%; }
  body { box-sizing: border-box; min-height: 100%; margin: 0; padding: 0.75rem; outline: none;
    font: 16px/1.5 system-ui, sans-serif; overflow-wrap: anywhere; }
  p { margin: 0 0 1rem; }
  img { max-width: 100%; }`

/** Replaces an element with an empty editor. This module is large: import it on demand. */
export function createEditor(element: HTMLElement, { label, height }: { label: string; height: number }) {
  return Jodit.make(element, {
    height,
    language: 'en',
    buttons: BUTTONS,
    toolbarAdaptive: false,
    statusbar: false,
    showPlaceholder: false,
    askBeforePasteHTML: false,
    // In a frame, the text's styles and the app's don't affect each other.
    iframe: true,
    iframeTitle: label,
    iframeStyle: CONTENT_STYLE,
    // By default the source view downloads its scripts from another site.
    sourceEditor: 'area',
    beautifyHTML: false,
    cleanHTML: { sanitizer: withoutScripts, replaceOldTags: false, removeEmptyElements: false },
    // The library inserts what is pasted or dropped before it cleans it, by when its handlers have run.
    events: { beforePasteInsert: pastedWithoutScripts },
  })
}
