const waiting: (() => void)[] = []

function next() {
  const step = waiting.shift()!
  if (waiting.length) requestAnimationFrame(next)
  step()
}

/** Runs heavy steps one per frame, so that the page stays responsive. */
export function onePerFrame(step: () => void) {
  if (waiting.push(step) === 1) requestAnimationFrame(next)
}
