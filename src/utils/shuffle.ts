/** Puts a list into random order, in place. */
export function shuffle<Item>(list: Item[]): Item[] {
  for (let n = list.length; n > 0; n--) {
    const i = Math.floor(Math.random() * n)
    ;[list[n - 1], list[i]] = [list[i]!, list[n - 1]!]
  }
  return list
}
