/** The characters of `text` that occur in `other`. */
const sharedWith = (text: string, other: string) =>
  text
    .split('')
    .filter((character) => other.includes(character))
    .join('')

/** How many characters of `x` are found in order in `y`; 0 once the run has no prospect of beating `best`. */
function greedyRun(x: string, y: string, best: number) {
  let length = 0
  for (let position = 0; position < y.length && length < x.length; position++) {
    const remaining = y.length - position - 1
    if (length + remaining - 2 < best) return 0
    if (y[position] === x[length]) length++
  }
  return length
}

function bestRun(x: string, y: string, best: number) {
  if (y.length <= best) return best
  while (x.length > best) {
    const run = greedyRun(x, y, best)
    x = x.slice(run > best ? run : 1)
    best = Math.max(best, run)
  }
  return best
}

/** The length of a common subsequence of two texts. It is found greedily, so it is not always the longest. */
export function commonRun(one: string, other: string) {
  const [x, y] = [sharedWith(one, other), sharedWith(other, one)]
  return x === y ? x.length : bestRun(y, x, bestRun(x, y, 0))
}
