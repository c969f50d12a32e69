/**
 * Adds a large library's styles when the library loads, which keeps them out of the sheet that every start waits
 * for. They go before the app's own styles, which may override them.
 */
export function addStyleSheet(css: string) {
  document.head.prepend(Object.assign(document.createElement('style'), { textContent: css }))
}
