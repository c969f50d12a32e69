const waiting: { step: () => void; rank: number }[] = []

function next() {
  const { step } = waiting.sort((a, b) => a.rank - b.rank).shift()!
  if (waiting.length) requestAnimationFrame(next)
  step()
}

/** Runs heavy steps one per frame, so that the page stays responsive. The lowest rank runs first. */
export function onePerFrame(step: () => void, rank = 0) {
  if (waiting.push({ step, rank }) === 1) requestAnimationFrame(next)
}
