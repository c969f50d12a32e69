const plain = (name?: string | null) =>
  (name ?? '')
    .toLowerCase()
    .normalize('NFD')
    .replace(/\p{Mark}/gu, '')

/**
 * Alphabetical order, whatever the case and the accents. `localeCompare` would first load a language's rules, which
 * delays the console's first screen.
 */
export function compareNames(a?: string | null, b?: string | null) {
  const [one, other] = [plain(a), plain(b)]
  return one < other ? -1 : Number(one > other)
}
