/** Cuts a text around one or more words, whatever their case: every second piece is such a word. */
export function cutAround(text: string, words: string | string[]): string[] {
  const literals = [words]
    .flat()
    .map((word) => word.trim().replace(/[\\^$.*+?()[\]{}|]/g, '\\$&'))
    .filter(Boolean)
    // Of two words that begin alike, the longer one is matched.
    .sort((a, b) => b.length - a.length)
  return literals.length ? text.split(new RegExp(`(${literals.join('|')})`, 'gi')) : [text]
}
