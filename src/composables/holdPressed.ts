let restorePage = () => {}

function notePage() {
  const moves: (() => void)[] = []
  for (let box = document.activeElement; box; box = box.parentElement) {
    const { scrollTop: top, scrollLeft: left } = box
    moves.push(() => box.scrollTo({ top, left, behavior: 'instant' }))
  }
  restorePage = () => moves.forEach((move) => move())
  // The press ends the word at once, or not at all.
  setTimeout(() => (restorePage = () => {}))
}

/**
 * Keeps what is pressed under the finger. A phone's keyboard composes each word until a space. A press elsewhere ends the
 * word, and Chromium then scrolls back to it, so that a button would get no click. An editor in a frame needs this too.
 */
export function holdPressed(page: Window = window) {
  page.addEventListener('mousedown', notePage, true)
  page.addEventListener('compositionend', () => restorePage(), true)
}
