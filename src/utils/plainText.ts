/** The words of a piece of markup. */
export function plainText(markup: string) {
  // Words of neighbouring paragraphs would run together.
  const { body } = new DOMParser().parseFromString(markup.replaceAll('<', ' <'), 'text/html')
  return (body.textContent ?? '').replace(/\s+/g, ' ').trim()
}
