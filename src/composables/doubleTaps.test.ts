import { expect, it, vi } from 'vitest'
import { dropStrayTaps } from './doubleTaps'

const AT = { bubbles: true, detail: 1, clientX: 100, clientY: 100 }

function tap(button: Element) {
  button.dispatchEvent(new PointerEvent('pointerdown', { ...AT, pointerType: 'touch' }))
  button.dispatchEvent(new MouseEvent('mousedown', AT))
  button.dispatchEvent(new MouseEvent('click', AT))
}

it('drops a tap on what has come under the finger since the last frame', async () => {
  vi.useFakeTimers()
  dropStrayTaps()
  document.body.innerHTML = '<button>Remove Ann</button><button>Remove Ben</button>'
  const [first, second] = document.querySelectorAll('button')
  const remove = vi.fn()
  second!.addEventListener('click', remove)
  tap(first!)
  // The answer is slow.
  vi.advanceTimersByTime(2000)
  first!.remove()
  tap(second!)
  expect(remove).not.toHaveBeenCalled()
  vi.advanceTimersByTime(600)
  tap(second!)
  expect(remove).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
