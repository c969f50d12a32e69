/*
 * Installs the tap filter once and plays touches on two buttons under a fake clock, counting which
 * of them reach the second button's listener. All taps land on the same point, as when a list
 * moves up under a resting finger.
 */
import { beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { dropStrayTaps, ignoringTaps } from './doubleTaps'

const AT = { bubbles: true, detail: 1, clientX: 100, clientY: 100 }

const remove = vi.fn()
let first: Element
let second: Element

beforeAll(dropStrayTaps)

beforeEach(() => {
  vi.useFakeTimers()
  // Without a layout, nothing would count as drawn.
  vi.spyOn(Element.prototype, 'getClientRects').mockImplementation(function (this: Element) {
    return (this.isConnected ? [{}] : []) as unknown as DOMRectList
  })
  document.body.innerHTML = '<button>Remove Ann</button><button>Remove Ben</button>'
  first = document.body.children[0]!
  second = document.body.children[1]!
  remove.mockClear()
  for (const type of ['click', 'dblclick']) second.addEventListener(type, remove)
  // Vitest runs a function returned from beforeEach as the cleanup after each test.
  return () => vi.useRealTimers()
})

/**
 * Sends the events in a browser's order, with the clock moving between the press and the click.
 */
function tap(button: Element, pressedFor = 0) {
  const press = new PointerEvent('pointerdown', { ...AT, pointerType: 'touch' })
  // Events would carry the real time.
  button.dispatchEvent(Object.defineProperty(press, 'timeStamp', { value: performance.now() }))
  vi.advanceTimersByTime(pressedFor)
  button.dispatchEvent(new MouseEvent('mousedown', AT))
  button.dispatchEvent(new MouseEvent('click', AT))
}

it('drops a tap on what has come under the finger since the last frame', () => {
  tap(first)
  // The answer is slow.
  vi.advanceTimersByTime(2000)
  first.remove()
  tap(second)
  expect(remove).not.toHaveBeenCalled()
  // The same button takes a tap once it has been in place for 400 ms more.
  vi.advanceTimersByTime(400)
  tap(second)
  expect(remove).toHaveBeenCalledOnce()
})

it('drops a second tap that comes in time, although the finger stays', () => {
  tap(first)
  vi.advanceTimersByTime(440)
  // The press comes 440 ms after the first tap and its click at 590 ms, yet both the click and the
  // double click must be dropped.
  tap(second, 150)
  second.dispatchEvent(new MouseEvent('dblclick', AT))
  expect(remove).not.toHaveBeenCalled()
})

it('gives whoever expects no change longer to notice that a card has moved up', () => {
  // The attribute doesn't stop click events, so the listener still counts them.
  second.setAttribute('aria-disabled', 'true')
  const tapAfter = (time: number) => {
    ignoringTaps.value = true
    vi.advanceTimersByTime(time)
    tap(second)
  }
  // Ten idle seconds make the person one who expects no change: 900 ms is then too soon and 1000
  // ms is enough.
  vi.advanceTimersByTime(10_000)
  tapAfter(900)
  expect(remove).not.toHaveBeenCalled()
  vi.advanceTimersByTime(10_000)
  tapAfter(1000)
  expect(remove).toHaveBeenCalledOnce()
  // Now they have just pressed something, and expect the next card, but not at once.
  tapAfter(800)
  expect(remove).toHaveBeenCalledOnce()
  vi.advanceTimersByTime(1000)
  // So shortly after other taps, 500 ms is enough.
  tapAfter(500)
  expect(remove).toHaveBeenCalledTimes(2)
})
