import { SupersededError } from '@/api/errors'
import { storeResets } from '..'
import { RequestCounter } from './RequestCounter'

/**
 * Keeps the saves and the fetches of a store's records in order. The server takes settings as whole objects,
 * so a save that is built on an outdated copy would undo the one before it.
 */
export class SaveQueue {
  private readonly last = new Map<number, Promise<unknown>>()
  private readonly changes = new RequestCounter()

  /** Runs a step after the record's earlier ones. It sends a change, and then puts it into the cache. */
  save<Result>(id: number, step: () => Promise<Result>): Promise<Result> {
    const reset = storeResets.now()
    const run = async () => {
      if (storeResets.isStale(reset)) throw new SupersededError('The person has changed')
      const result = await step()
      this.noteChange()
      return result
    }
    const turn = this.last.get(id)?.then(run, run) ?? run()
    const forget = () => this.last.get(id) === turn && this.last.delete(id)
    this.last.set(id, turn)
    turn.then(forget, forget)
    return turn
  }

  /** Resolves once nothing of a record waits or is on its way. Fails if its last save does. */
  async settle(id: number) {
    await this.last.get(id)
  }

  /** Fetches again when a change was accepted meanwhile, because the answer may be older than the change. */
  async fetch<Answer>(request: () => Promise<Answer>): Promise<Answer> {
    const change = this.changes.now()
    const answer = await request()
    return this.changes.isStale(change) ? this.fetch(request) : answer
  }

  /** For an accepted change that didn't go through `save`. */
  noteChange() {
    this.changes.next()
  }
}
