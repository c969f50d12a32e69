/**
 * Words a count. A single word gets an "s" for every count but 1; of a list, the entry at the count's place
 * is taken, or its last.
 */
export function plural(count: number, word: string | string[], showNumber = true): string {
  const form = Array.isArray(word) ? (word[count - 1] ?? word.at(-1)) : count === 1 ? word : `${word}s`
  return showNumber ? `${count} ${form}` : `${form}`
}
