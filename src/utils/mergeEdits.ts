import { dequal } from 'dequal/lite'
import { pick } from './pick'

/** The fields of a record that count, each with what people call it. */
export type FieldNames<Entry> = { readonly [field in keyof Entry]?: string }

/** The same for a draft, of which a field without a name would never be sent. */
export type DraftNames<Draft> = { readonly [field in keyof Draft]-?: string }

function essence(value: unknown): unknown {
  if (typeof value === 'string') return value.trim() || null
  if (Array.isArray(value)) return value.length ? value.map(essence) : null
  if (value && typeof value === 'object' && 'id' in value) return value.id ?? value
  return value ?? null
}

/** Whether two values are the same to people. Records with an id, such as photos, are the same if their ids are. */
export const isSame = (one: unknown, other: unknown) => dequal(essence(one), essence(other))

const has = (list: unknown[], entry: unknown) => list.some((other) => isSame(other, entry))

/**
 * Merges two people's changes to a list, entry by entry. `tried` are entries that this person has tried to add. Nothing
 * if both have replaced one entry, such as a date.
 */
function mergeLists(before: unknown[], tried: unknown[], mine: unknown[], theirs: unknown[]) {
  const isOld = (entry: unknown) => has(before, entry) || has(tried, entry)
  const kept = theirs.filter((entry) => has(mine, entry) || !isOld(entry))
  const added = mine.filter((entry) => !has(before, entry) && !has(theirs, entry))
  const merged = [...kept, ...added]
  const haveBothRemoved = before.some((entry) => !has(mine, entry) && !has(theirs, entry))
  const haveBothAdded = added.length > 0 && kept.some((entry) => !has(mine, entry))
  if (haveBothRemoved && haveBothAdded) return undefined

  const lasting = (list: unknown[]) => list.filter((entry) => has(before, entry) && has(mine, entry))
  const isReordered = !isSame(lasting(before), lasting(mine))
  const rankOf = (entry: unknown) => mine.findIndex((other) => isSame(other, entry)) + 1 || Infinity
  return isReordered ? merged.sort((a, b) => (rankOf(a) < rankOf(b) ? -1 : 1)) : merged
}

const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

export interface Clash {
  /** The field, in words. */
  name: string
  theirs: unknown
}

/**
 * Puts what one person has changed since `before` over what the server has now. `tries` are the changes that they have
 * sent before: where the server has one of those, nobody else has changed the field.
 */
export function mergeEdits<Draft extends object>(
  names: DraftNames<Draft>,
  {
    before,
    mine,
    theirs,
    tries = [],
  }: Record<'before' | 'mine' | 'theirs', Draft> & { tries?: Partial<Draft>[] },
) {
  const changes: Partial<Draft> = {}
  const clashes: Clash[] = []
  for (const field of Object.keys(names) as (keyof Draft)[]) {
    const [old, own, other] = [before[field], mine[field], theirs[field]]
    const tried = tries.flatMap((sent) => (field in sent ? [sent[field]] : []))
    const isOwn = has(tried, other)
    if (isSame(own, other) || (isSame(own, old) && !isOwn)) continue
    const list = Array.isArray(own) && mergeLists(listOf(old), tried.flatMap(listOf), own, listOf(other))
    if (!list && !isSame(other, old) && !isOwn) clashes.push({ name: names[field]!, theirs: other })
    if (!list || !isSame(list, other)) changes[field] = (list || own) as Draft[keyof Draft]
  }
  return { changes, merged: { ...theirs, ...changes }, clashes }
}

/**
 * For an open form: returns its draft with what others have changed, except for fields that were changed in it too.
 * `before` follows. It stays the same object, by which `useMergedEdit` knows the edit.
 */
export function takeIn<Draft extends object>(
  names: DraftNames<Draft>,
  drafts: Record<'before' | 'mine' | 'theirs', Draft>,
): Draft {
  const { before, theirs } = drafts
  const { merged, changes } = mergeEdits(names, drafts)
  Object.assign(before, theirs, pick(before, Object.keys(changes)))
  return merged
}
