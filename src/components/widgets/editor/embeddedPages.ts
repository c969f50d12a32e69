const EMBEDDED = /<(iframe|object)\b[^]*?(?:<\/\1\s*>|$)|<embed\b[^>]*>/gi
const PLACEHOLDER = /<img\b[^>]*\bdata-embedded="?(\d+)[^>]*>/g

/**
 * Markup can embed outside pages, which must not load in the editor. It gets a placeholder for each, and its value
 * has the original text again.
 */
export function embeddedPages() {
  const sources: string[] = []

  // The placeholder has no quotation marks, because the text can also stand within an attribute.
  const hide = (markup: string) =>
    markup.replace(EMBEDDED, (source) => {
      const host = /\/\/([\w.-]+)/.exec(source)?.[1] ?? 'embedded'
      return `<img data-embedded=${sources.push(source) - 1} alt=${host} title=${host}>`
    })

  const restore = (markup: string) =>
    markup.replace(PLACEHOLDER, (placeholder, index) => sources[index] ?? placeholder)

  return { hide, restore }
}
