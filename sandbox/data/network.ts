// The sample network lives in memory, in tables that fill themselves when first read.

interface Row {
  id: number
}

export const FIRST_GENERATED = 100_000

let scale = 20
let started = Date.now()
const tables: { clear: () => void }[] = []

/** Forgets every change and starts again from the sample records. */
export function restartNetwork(newScale = scale) {
  scale = newScale
  started = Date.now()
  for (const table of tables) table.clear()
}

/** How much of the generated part there is; 0 leaves only the hand-made records. */
export const sandboxScale = () => scale

/** Makes `count` records for each unit of scale, with ids of their own. */
export const generate = <Entry>(count: number, make: (id: number, n: number) => Entry): Entry[] =>
  Array.from({ length: count * scale }, (_, n) => make(FIRST_GENERATED + n, n))

export class Table<Entry extends Row> {
  private rows: Map<number, Entry> | undefined
  private last = 0

  private readonly seeds: (() => Entry[])[]

  constructor(seed: () => Entry[] = () => []) {
    this.seeds = [seed]
    tables.push({ clear: () => (this.rows = undefined) })
  }

  /** Adds sample records. The files of `samples/` call this, so that a table never imports its samples. */
  seed(samples: () => Entry[]) {
    this.seeds.push(samples)
  }

  private get records() {
    if (!this.rows) {
      const rows = this.seeds.flatMap((seed) => seed())
      this.rows = new Map(rows.map((row) => [row.id, row]))
      this.last = Math.max(0, ...this.rows.keys())
    }
    return this.rows
  }

  get(id: number | undefined) {
    return id === undefined ? undefined : this.records.get(id)
  }

  all() {
    return [...this.records.values()]
  }

  where(test: (record: Entry) => unknown) {
    const found: Entry[] = []
    for (const record of this.records.values()) if (test(record)) found.push(record)
    return found
  }

  find(test: (record: Entry) => unknown) {
    for (const record of this.records.values()) if (test(record)) return record
    return undefined
  }

  add(record: Omit<Entry, 'id'>): Entry {
    const { records } = this
    const added = { ...record, id: ++this.last } as Entry
    records.set(added.id, added)
    return added
  }

  delete(id: number) {
    return this.records.delete(id)
  }
}

export const MS_PER_DAY = 86_400_000
const UNITS = { minutes: 60_000, hours: 3_600_000, days: MS_PER_DAY }

export type Age = Partial<Record<keyof typeof UNITS, number>>

/** A time before the network started, as the server writes it: `ago({ days: 2 })`. */
export function ago(age: Age): string {
  const milliseconds = Object.entries(age).reduce(
    (sum, [unit, count]) => sum + count * UNITS[unit as keyof typeof UNITS],
    0,
  )
  return new Date(started - milliseconds).toISOString()
}

export const now = () => new Date().toISOString()
