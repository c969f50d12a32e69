/** Cuts a text around a word, whatever its case: every second piece is the word itself. */
export function cutAround(text: string, word: string): string[] {
  const literal = word.trim().replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
  return literal ? text.split(new RegExp(`(${literal})`, 'gi')) : [text]
}
