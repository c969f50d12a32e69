/*
 * Presses a bare card's decision and compares the outcome as one string, either 'done' or the
 * error's message. `stored` plays the server's record and `card` the copy on show, which `read`
 * brings up to date. So a test changes `stored` alone for news that the card has yet to learn, and
 * both for a change that came without a press. The clock is faked because waiting decides whether
 * a repeated press goes through.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, reactive } from 'vue'
import { showModerator } from '@/testing/screens'
import { useDecision } from './useDecision'
import { CARD_PLACE } from './useKeepMounted'

interface Story {
  id: number
  text: string
  likes: number
  state: string
  heldby?: { id: number; displayname: string } | null
}

const MY_ID = 1
/** What the server has, and what the card shows of it. */
let stored: Story | undefined
let card: Story
/** How long it takes to read it, in milliseconds. */
let slowness: number
/**
 * Each `draw` sets it anew, so `press` and `accept` reach the card that was drawn last.
 */
let decision: ReturnType<typeof useDecision<Pick<Story, 'text'>>>
const step = vi.fn()

const press = () =>
  decision.decide(step).then(
    () => 'done',
    (error: Error) => error.message,
  )

/** Draws the card, in a list that remembers what was read if there is one. */
function draw(list?: Set<unknown>) {
  // Moving the clock here makes the answer come later than the press. With nothing stored, it
  // resolves to undefined and leaves the card as it was.
  async function read() {
    vi.advanceTimersByTime(slowness)
    return stored && Object.assign(card, stored)
  }
  const setup = () =>
    void (decision = useDecision({ noun: 'story', names: { text: 'text' }, shown: () => card, read }))
  const Card = defineComponent({ setup, render: () => null })
  return showModerator({ provide: list && { [CARD_PLACE]: list }, render: () => h(Card) }, {})
}

beforeEach(() => {
  vi.useFakeTimers()
  stored = { id: 7, text: 'Works', likes: 1, state: 'waits' }
  card = reactive({ ...stored })
  slowness = 0
  step.mockReset().mockResolvedValue(undefined)
  draw()
  return () => void vi.useRealTimers()
})

it.each<[string, Partial<Story>, string]>([
  ['edited', { text: 'Broken' }, 'The text has changed meanwhile. Please read this story again.'],
  ['approved', { state: 'has been approved' }, 'This story has been approved meanwhile.'],
  ['held', { heldby: { id: 2, displayname: 'Bashir' } }, 'Bashir has held this story meanwhile.'],
])('does nothing when a record has been %s, and lets the next press through', async (_, change, reason) => {
  Object.assign(stored!, change)
  expect(await press()).toBe(reason)
  // Only an edited text is marked on the card; a new state or holder is told by the error alone.
  expect(decision.changed.text).toBe('text' in change ? reason : '')
  // The second tap of a double tap comes before anybody has read the reason, however late it is answered.
  vi.advanceTimersByTime(300)
  // Pressed 300 ms after the reason and answered after 1200 ms, it is still refused: `decide`
  // notes the time before it reads.
  slowness = 900
  expect(await press()).toBe(reason)
  expect(step).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(await press()).toBe('done')
  expect(decision.changed.text).toBe('')
})

it.each<[string, Partial<Story>]>([
  ['nothing that counts has changed', { likes: 2 }],
  ['one holds it oneself', { heldby: { id: MY_ID, displayname: 'Mo' } }],
])('decides at once when %s', async (_, change) => {
  Object.assign(stored!, change)
  expect(await press()).toBe('done')
})

it('never acts on a record that is gone', async () => {
  stored = undefined
  for (let presses = 0; presses < 2; presses++) {
    expect(await press()).toBe("This story isn't there any more.")
    vi.advanceTimersByTime(2000)
  }
})

it('takes a change that came silently for read only after it was seen', async () => {
  Object.assign(stored!, { text: 'Broken' })
  Object.assign(card, stored)
  await nextTick()
  // Time alone doesn't count as reading: the notice still stands after 5000 ms, and the press goes
  // through only after `noteSeen` and a further second.
  vi.advanceTimersByTime(5000)
  expect(decision.changed.text).toContain('The text has changed')
  decision.changed.noteSeen()
  vi.advanceTimersByTime(1000)
  expect(await press()).toBe('done')
})

it("does not report one's own decision, but what others have written meanwhile", async () => {
  // The step changes the record and then fails. `decide` takes the new standing in its `finally`,
  // so the next change reported is the text and not one's own approval.
  step.mockImplementation(async () => {
    Object.assign(stored!, { state: 'has been approved' })
    Object.assign(card, stored)
    throw new Error('The answer was lost')
  })
  expect(await press()).toBe('The answer was lost')
  expect(decision.changed.text).toBe('')
  step.mockResolvedValue(undefined)
  Object.assign(stored!, { text: 'Broken' })
  expect(await press()).toContain('The text has changed')
  decision.accept(() => ({ text: 'Broken' }))
  expect(await press()).toBe('done')
})

it.each([['saved'], ['refused']])("takes one's own edit for no news when it was %s", async (outcome) => {
  decision.accept(() => ({ text: 'Works well' }))
  // When refused, `stored` still says 'Works' although 'Works well' was accepted, and that must
  // not stop the press either.
  if (outcome === 'saved') Object.assign(stored!, { text: 'Works well' })
  expect(await press()).toBe('done')
})

it.each([
  ["one's own edit of another card", true, 'done'],
  ["a colleague's edit", false, 'The text has changed meanwhile. Please read this story again.'],
])('while a card is out of view, notices %s: %s', async (_, isOwn, outcome) => {
  const list = new Set()
  // The first card leaves what it read in `list`. The second is drawn outside that list and makes
  // the edit, and the third takes the list up again.
  draw(list).unmount()
  draw()
  if (isOwn) decision.accept(() => ({ text: 'Works well' }))
  Object.assign(card, Object.assign(stored!, { text: 'Works well' }))
  draw(list)
  expect(await press()).toBe(outcome)
})
