// Thousands of links or marks block the page for seconds.
const MOST_MATCHES = 50

/** Cuts a text around what a pattern matches first: every second piece is a match. */
export function cutAt(text: string, { source }: RegExp): string[] {
  const pattern = new RegExp(source, 'i')
  const pieces: string[] = []
  let rest = text
  // Each search sees only the rest, because an address can begin right behind another.
  while (pieces.length < 2 * MOST_MATCHES) {
    const found = pattern.exec(rest)
    if (!found) break
    pieces.push(rest.slice(0, found.index), found[0])
    rest = rest.slice(found.index + found[0].length)
  }
  return [...pieces, rest]
}

/** Cuts a text around one or more words, whatever their case, in the same way. */
export function cutAround(text: string, words: string | string[]): string[] {
  const literals = [words]
    .flat()
    .map((word) => word.trim().replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'))
    .filter(Boolean)
    // Of two words that begin alike, the longer one is matched.
    .sort((a, b) => b.length - a.length)
  return literals.length ? cutAt(text, new RegExp(literals.join('|'))) : [text]
}
