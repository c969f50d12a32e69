const ADDRESS = /(?:https?:\/\/|www\.)\S+/gi

/**
 * Turns a text that shouts into sentences: small letters, with a capital at the start of each sentence and
 * for a lone "i". Web addresses stay as they are, and so do the marks of a quotation.
 */
export function correctCase(text: string): string {
  const addresses = text.match(ADDRESS) ?? []
  return text
    .toLowerCase()
    .replace(/\.(?: |&nbsp;)+/g, '. ')
    .replace(
      /(^|[.!?]\s+)((?:> ?)*)(\p{Ll})/gu,
      (_, before, quote, letter) => before + quote + letter.toUpperCase(),
    )
    .replace(/(?<=<p>)\p{Ll}/u, (letter) => letter.toUpperCase())
    .replace(/(?<=\s)i(?=\s)/g, 'I')
    .replace(ADDRESS, () => addresses.shift()!)
}
