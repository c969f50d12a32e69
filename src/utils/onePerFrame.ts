const waiting: (() => void)[] = []

function next() {
  const step = waiting.shift()!
  if (waiting.length) requestAnimationFrame(next)
  step()
}

/** Runs heavy steps one to a frame, so that the page goes on moving between them. */
export function onePerFrame(step: () => void) {
  if (waiting.push(step) === 1) requestAnimationFrame(next)
}
