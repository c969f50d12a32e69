const pluralOf = (word: string) => `${word.replace(/([^aeiou])y$/, '$1ie')}s`

/** A count with its noun. A single word is made plural unless the count is 1; a list is indexed by the count. */
export function plural(count: number, word: string | string[], showNumber = true): string {
  const form = Array.isArray(word) ? (word[count - 1] ?? word.at(-1)) : count === 1 ? word : pluralOf(word)
  return showNumber ? `${count} ${form}` : `${form}`
}
