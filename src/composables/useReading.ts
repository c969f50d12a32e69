import { computed, inject, reactive, shallowReactive, shallowRef, watch } from 'vue'
import { describeChange, describeContentChange, type Standing } from '@/utils/describeChange'
import { isSame, type FieldNames } from '@/utils/mergeEdits'
import { pick } from '@/utils/pick'
import { CARD_PLACE } from './useKeepMounted'
import { useMe } from './useMe'

/*
 * For the person at this device, a record on a card is in one of three states:
 *
 * - Read: it is as they have seen it, but for what they have changed themselves. They may decide about it.
 * - Changed: somebody else has changed it since. If it is the content, a `ChangeNotice` on the card says so.
 * - Told: they have been shown the change, in that notice or as the reason why a press did nothing.
 *
 * What they were told a second ago counts as read at the next press or change. The notice stays until then.
 */

// Nobody reads anything between the two taps of a double tap.
const READING_MS = 1000

export interface CardRecord<Entry> {
  /** What people call the record. */
  noun: string
  /** The fields that bear on a decision. `state` and `heldby` always do. */
  names: FieldNames<Entry>
  /** The record as the card shows it. */
  shown: () => Entry & Standing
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

/** The noun and id of a record. One without an id is known by its card. */
type Key = string | symbol

interface Reading<Facts> {
  key: Key
  /** The record as it was read. */
  seen: Facts
  /** How many `ownEdits` there were then. */
  editsBefore: number
  /** The record with a change that this person has been told of. */
  told?: { record: Facts; at: number }
}

/** What was read of records whose cards are out of view, and so are not drawn, by their places in the list. */
const readings = new WeakMap<object, Map<Key, Reading<object>>>()

function readingsIn(place: object) {
  if (!readings.has(place)) readings.set(place, new Map())
  return readings.get(place)!
}

/** What this person has changed in another way than by a decision. Several cards may show the same record. */
const ownEdits = shallowReactive<{ key: Key; changes: object }[]>([])

/** Knows what has been read of the record on a card, and tells what others have changed in it since. */
export function useReading<Entry extends object>({ noun, names, shown }: CardRecord<Entry>) {
  type Facts = Entry & Standing & { id?: number }
  const { myid } = useMe()
  const card = Symbol(noun)
  const place = inject(CARD_PLACE, undefined)

  const fields = ['id', 'state', 'heldby', ...Object.keys(names)]
  const factsOf = (record: Entry & Standing) => pick(record, fields) as Facts
  const shownFacts = () => factsOf(shown())
  const keyOf = ({ id }: Facts): Key => (id ? `${noun} ${id}` : card)
  const describe = (before: Facts, now?: Facts) => describeChange(noun, names, before, now, myid.value)

  function readingOf(record: Facts) {
    const key = keyOf(record)
    const kept = place && readingsIn(place)
    const known = kept?.get(key) ?? shallowReactive({ key, seen: record, editsBefore: ownEdits.length })
    if (record.id) kept?.set(key, known)
    return known as Reading<Facts>
  }
  const reading = shallowRef(readingOf(shownFacts()))

  /** The record as it would be if nobody else had changed it. An edit of one's own may also have failed. */
  function expected(now?: Facts): Facts {
    const { key, seen, editsBefore } = reading.value
    const edits = ownEdits.slice(editsBefore).filter((edit) => edit.key === key)
    const values = edits.flatMap(({ changes }) => Object.entries(changes))
    const saved = values.filter(([field, value]) => now && isSame(value, now[field as keyof Facts]))
    const states = values.flatMap(([field, value]) => (field === 'state' ? (value as string[]) : []))
    return { ...seen, ...Object.fromEntries(saved), state: [seen.state ?? [], states].flat() }
  }

  const text = computed(() => {
    const now = shownFacts()
    return describeContentChange(noun, names, expected(now), now) ?? ''
  })
  const changed: ChangeSinceRead = reactive({ text, version: 0, noteSeen: () => tell(shownFacts()) })

  function tell(record: Facts) {
    const { told } = reading.value
    if (!told || describe(told.record, record)) reading.value.told = { record, at: Date.now() }
  }

  function takeToldForRead(now = Date.now()) {
    const { told } = reading.value
    if (told && now - told.at >= READING_MS)
      Object.assign(reading.value, { seen: told.record, told: undefined })
  }

  watch(
    shownFacts,
    (now, before) => {
      const isOther = keyOf(now) !== reading.value.key
      if (isOther) reading.value = readingOf(now)
      else if (before && !describe(before, now)) return
      takeToldForRead()
      changed.version++
    },
    { immediate: true },
  )

  /**
   * For a press that rests on what was read. Returns what others have changed since, of which the person is then told.
   * If that is nothing, the record as it is now counts as read.
   */
  function check(record: (Entry & Standing) | undefined, pressed: number) {
    const now = record && factsOf(record)
    takeToldForRead(pressed)
    const change = describe(expected(now), now)
    if (!now) return change
    if (change) tell(now)
    else Object.assign(reading.value, { seen: now, editsBefore: ownEdits.length, told: undefined })
    return change
  }

  /** What this person's own decision has made of the record is no news to them. Its content is not theirs. */
  function takeStanding() {
    const { state, heldby } = shown()
    reading.value.seen = { ...reading.value.seen, state, heldby }
  }

  /** Says what this person changes in another way, such as in the card's editor. Best called before it is sent. */
  function accept(changesOf: (seen: Entry) => Partial<Entry>) {
    const now = shownFacts()
    ownEdits.push({ key: keyOf(now), changes: changesOf(expected(now)) })
  }

  return { changed, check, takeStanding, accept }
}
