import { nameOf } from './members'
import { isSame, type FieldNames } from './mergeEdits'

/** What a decision about a record rests on besides its content. */
export interface Standing {
  /** What has become of the record, as ends of a sentence: "has been approved". */
  state?: string | string[]
  heldby?: { id: number; displayname: string } | null
}

/** Says what has changed in a record's content since somebody saw it. */
export function describeContentChange<Entry extends object>(
  noun: string,
  names: FieldNames<Entry>,
  seen: Entry,
  now: Entry,
): string | undefined {
  const fields = (Object.keys(names) as (keyof Entry)[]).filter((field) => !isSame(seen[field], now[field]))
  if (!fields.length) return undefined
  const words = [...new Set(fields.map((field) => `the ${names[field]}`))]
  const changed = words.join(' and ')
  const verb = words.length > 1 || /[^s]s$/.test(changed) ? 'have' : 'has'
  return `${changed[0]!.toUpperCase()}${changed.slice(1)} ${verb} changed meanwhile. Please read this ${noun} again.`
}

/** Says what others have done to a record since somebody saw it, if any of it bears on their decision. */
export function describeChange<Entry extends object>(
  noun: string,
  names: FieldNames<Entry>,
  seen: Entry & Standing,
  now: (Entry & Standing) | undefined,
  myid?: number | null,
): string | undefined {
  if (!now) return `This ${noun} isn't there any more.`
  const [event] = [now.state ?? []].flat().filter((state) => ![seen.state].flat().includes(state))
  if (event) return `This ${noun} ${event} meanwhile.`
  const { heldby } = now
  if (heldby && heldby.id !== myid && heldby.id !== seen.heldby?.id) {
    return `${nameOf(heldby)} has held this ${noun} meanwhile.`
  }
  return describeContentChange(noun, names, seen, now)
}
