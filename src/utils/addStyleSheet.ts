/**
 * Adds styles when the library that needs them loads, which keeps them out of the sheet that every start waits for.
 * They follow the app's own styles, so those need a stronger selector to override them.
 */
export function addStyleSheet(css: string, target = document) {
  // The web server's policy forbids style elements.
  const sheet = new target.defaultView!.CSSStyleSheet()
  sheet.replaceSync(css)
  target.adoptedStyleSheets.push(sheet)
}
