/** Content for a tooltip or a popup. The map library reads a string as markup, so never give it one. */
export function textNode(text: string): HTMLElement {
  const node = document.createElement('span')
  node.textContent = text
  return node
}
