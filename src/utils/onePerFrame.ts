const waiting: { step: () => void; rank: number }[] = []

function next() {
  const { step } = waiting.sort((a, b) => a.rank - b.rank).shift()!
  if (waiting.length) requestAnimationFrame(next)
  step()
}

/**
 * Runs heavy steps one per frame; the lowest rank runs first. A phone takes most of a frame to draw one card, so a
 * list that drew all of its new cards at once would stop under the finger. `NearView` therefore draws one card per
 * frame, the nearest to the view first, and measures it in a later one. Cards that take even longer leave some of
 * their parts to another frame (`useSecondFrame`).
 */
export function onePerFrame(step: () => void, rank = 0) {
  if (waiting.push({ step, rank }) === 1) requestAnimationFrame(next)
}
