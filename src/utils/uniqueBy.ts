/** Keeps the first entry for each value of a field. */
export function uniqueBy<Entry>(entries: Entry[], field: keyof Entry): Entry[] {
  const seen = new Set<unknown>()
  return entries.filter((entry) => !seen.has(entry[field]) && seen.add(entry[field]))
}
