import { createEventHook } from '@vueuse/core'
import { inject, nextTick, reactive, ref, watch } from 'vue'
import { ExplainedError } from '@/api/errors'
import { describeChange, describeContentChange, type Standing } from '@/utils/describeChange'
import { isSame, type FieldNames } from '@/utils/mergeEdits'
import { pick } from '@/utils/pick'
import { KEEP_MOUNTED } from './useKeepMounted'
import { useMe } from './useMe'

interface Options<Entry> {
  /** What people call the record. */
  noun: string
  /** The fields that bear on the decision. `state` and `heldby` always do. */
  names: FieldNames<Entry>
  /** The record as the card shows it. */
  shown: () => Entry & Standing
  /**
   * Reads the record again, for the card too. Resolves to nothing when it is gone. For a quick decision, a copy that is
   * a few seconds old will do.
   */
  read: (quick: boolean) => Promise<(Entry & Standing) | undefined>
}

/** For `ChangeNotice`. */
export interface ChangeSinceRead {
  /** What has changed in the record's content since it was read; empty if nothing has. */
  text: string
  /** Goes up with each change. */
  version: number
  /** The text has come before somebody's eyes. */
  noteSeen: () => void
}

// Nobody reads anything between the two taps of a double tap.
const READING_MS = 1000

interface Reading {
  /** The record as it counts as read. */
  seen: { id?: number }
  /** The record with a change that somebody has only just been shown. */
  told?: { record: object; at: number }
  /** The values that this person has given fields in another way than by a decision. */
  own: [field: string, value: unknown][]
  /** How many of `ownEdits` it has taken in. */
  taken: number
}

/** What was read of records whose cards are out of view, and so are not drawn, by their places in the list. */
const readings = new WeakMap<object, Map<string, Reading>>()

type ChangesOf = (seen: never) => object

/**
 * What this person has changed in another way than by a decision. Other pages that are kept may have cards of the same
 * record. Those out of view take it in when they are drawn.
 */
const ownEdits: { noun: string; id?: number; changesOf: ChangesOf; from: object }[] = []
const ownEdited = createEventHook()

/**
 * For the buttons of a card that decide about a record which others may have changed since it was read. `decide` reads
 * the record again. If anything has changed that bears on the decision, it does nothing and fails with the reason, and
 * the next press goes through. A `ChangeNotice` on the card marks what has changed.
 *
 *     const { decide, changed } = useDecision({ noun: 'story', names: { story: 'text' }, shown, read })
 *     const hide = () => act(() => decide(() => stories.hide(story)))
 */
export function useDecision<Entry extends object>({ noun, names, shown, read }: Options<Entry>) {
  type Known = Entry & Standing
  const { myid } = useMe()
  const fields = ['id', 'state', 'heldby', ...Object.keys(names)]
  const copyOf = (record: Known) => pick(record, fields) as Known & { id?: number }
  const describe = (before: object, now?: Known) =>
    describeChange(noun, names, before as Known, now, myid.value)

  const place = inject(KEEP_MOUNTED, undefined)
  const kept = place && (readings.get(place) ?? new Map<string, Reading>())
  if (place && kept) readings.set(place, kept)

  /** What was read of a record. Without an id it is forgotten with the card. */
  function readingOf(record: Reading['seen']) {
    const key = `${noun} ${record.id}`
    const known: Reading = kept?.get(key) ?? { seen: record, own: [], taken: ownEdits.length }
    if (record.id) kept?.set(key, known)
    return known
  }
  let reading = readingOf(copyOf(shown()))

  function tell(record: Known) {
    const isTold = reading.told && !describe(reading.told.record, record)
    if (!isTold) reading.told = { record, at: Date.now() }
  }

  function takeToldForRead(now = Date.now()) {
    const { told } = reading
    if (told && now - told.at >= READING_MS) Object.assign(reading, { seen: told.record, told: undefined })
  }

  /** The record as it would be if nobody else had changed it. */
  function expected(now?: Known) {
    const own = reading.own.filter(([field, value]) => now && isSame(value, now[field as keyof Known]))
    const seen = reading.seen as Known
    const ownStates = reading.own.flatMap(([field, value]) => (field === 'state' ? (value as string[]) : []))
    return { ...seen, ...Object.fromEntries(own), state: [seen.state ?? [], ownStates].flat() }
  }

  function takeOwnEdits() {
    const now = copyOf(shown())
    const edits = ownEdits
      .slice(reading.taken)
      .filter(
        ({ from, ...about }) => from === changed || (now.id && about.id === now.id && about.noun === noun),
      )
    reading.taken = ownEdits.length
    for (const { changesOf } of edits) reading.own.push(...Object.entries(changesOf(expected(now) as never)))
    return edits.length > 0
  }

  const mark = (now: Known) => (changed.text = describeContentChange(noun, names, expected(now), now) ?? '')

  const changed: ChangeSinceRead = reactive({ text: '', version: 0, noteSeen: () => tell(copyOf(shown())) })

  const deciding = ref(false)
  /** What this person's own decision has made of the record is no news to them. Its content is not theirs. */
  const takeOwnPart = ({ state, heldby }: Known) => Object.assign(reading.seen, { state, heldby })

  watch(
    () => copyOf(shown()),
    (now, before) => {
      if (now.id !== reading.seen.id) reading = readingOf(now)
      takeOwnEdits()
      if (deciding.value) takeOwnPart(now)
      if (before && before.id === now.id && !describe(before, now)) return
      takeToldForRead()
      mark(now)
      changed.version++
    },
    { immediate: true },
  )

  /** `quick` is for what the server refuses by itself when somebody else was faster. */
  async function decide<Result>(step: () => Promise<Result>, { quick = false } = {}) {
    const pressed = Date.now()
    const record = await read(quick)
    const now = record && copyOf(record)
    takeToldForRead(pressed)
    const change = describe(expected(now), now)
    if (change) {
      if (now) tell(now)
      throw new ExplainedError(change)
    }
    Object.assign(reading, { seen: { ...now }, own: [] })
    changed.text = ''
    deciding.value = true
    try {
      return await step()
    } finally {
      await nextTick()
      takeOwnPart(shown())
      deciding.value = false
    }
  }

  /** Says what this person changes in another way, such as in the card's editor. Best called before it is sent. */
  function accept(changesOf: (seen: Entry) => Partial<Entry>) {
    ownEdits.push({ noun, id: copyOf(shown()).id, changesOf, from: changed })
    void ownEdited.trigger()
  }
  ownEdited.on(() => takeOwnEdits() && mark(copyOf(shown())))

  return { decide, deciding, changed, accept }
}
