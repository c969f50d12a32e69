const ADDRESS = /(?:https?:\/\/|www\.)\S+/gi

/** Converts upper-case text to sentence case, with a capital "I". Links and quotation marks are unchanged. */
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
