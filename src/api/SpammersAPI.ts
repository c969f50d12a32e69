/*
 * Reads and maintains the collections of spammers through `/spammers`. Adding needs only the user
 * and a collection, while changing or removing an entry takes its own id as well as the user's.
 */
import type { Context } from '@/records/common'
import type { SpammerEntry } from '@/records/spammer'
import type { SpammerCollection } from '@/records/member'
import { BaseAPI } from './BaseAPI'
import { listOf } from './payload'

export interface SpammersQuery {
  collection: SpammerCollection
  search?: string | null
  context?: Context | null
}

/** An entry of the list, and whose it is. */
export interface SpammerRef {
  id: number
  userid: number
}

export interface NewSpammer {
  userid: number
  reason?: string
  collection: SpammerCollection
}

export class SpammersAPI extends BaseAPI {
  async fetch(query: SpammersQuery) {
    const answer = await this.$get<{ context?: Context }>('/spammers', query)
    // Entries without a `user` are dropped, so the list can be shorter than the one sent: of three
    // entries with one lacking its user, two remain.
    return { ...answer, spammers: listOf<SpammerEntry>(answer, 'spammers').filter(({ user }) => user) }
  }

  async add(spammer: NewSpammer) {
    return (await this.$postOnce<{ id: number }>('/spammers', spammer)).id
  }

  /** Moves an entry to another list, or marks who looks at it. */
  async patch(changes: SpammerRef & { collection?: SpammerCollection; heldby?: number | null }) {
    await this.$patch('/spammers', changes)
  }

  async del(spammer: SpammerRef) {
    await this.$del('/spammers', spammer)
  }
}
