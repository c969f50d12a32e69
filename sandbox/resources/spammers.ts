/*
 * Keeps the list of spammers and moves its entries between collections. Volunteers report members
 * and ask for removals, while holding, confirming and deleting need the `SpamAdmin` permission.
 * GET searches one collection, newest first and by page. POST refuses a member who is already
 * listed, and PATCH and DELETE need both the entry's id and the member's to match.
 */
import type { SpammerEntry } from '../../src/records/spammer'
import type { SpammerCollection } from '../../src/records/member'
import { mustHave, mustSupport, mustVolunteer } from '../data/groups'
import { moderatedRecord } from '../data/members'
import { now } from '../data/network'
import { people } from '../data/people'
import { refuse, resource, type Call } from '../server/server'
import { reporterOf, spammers, type ListedSpammer } from '../data/spammers'

/**
 * `id`, `userid` and `heldby` follow the spread so that they win over fields of the same name in
 * the member's record; `user.id` is therefore the id of the entry. The member must exist, which
 * GET makes sure of.
 */
function record(entry: ListedSpammer, call: Call): SpammerEntry {
  const { id, userid, heldby, sameip } = entry
  const holder = people.get(heldby ?? undefined)
  return {
    id,
    sameip,
    byuser: reporterOf(entry),
    user: {
      ...moderatedRecord(people.get(userid)!, call),
      id,
      userid,
      heldby: holder ? { id: holder.id, displayname: holder.displayname } : null,
    },
  }
}

/**
 * `words` must already be in lower case, since only the member's texts are lowered here.
 */
function matches({ userid }: ListedSpammer, words: string) {
  const { displayname, email } = people.get(userid)!
  return [String(userid), displayname, email].some((text) => text?.toLowerCase().includes(words))
}

function find(call: Call) {
  const entry = spammers.get(call.number('id'))
  return entry?.userid === call.number('userid') ? entry : refuse('No such entry in the list')
}

resource('/spammers', {
  GET: (call) => {
    mustVolunteer(call.me)
    const collection = call.text('collection')
    const words = call.optionalText('search')?.trim().toLowerCase() ?? ''
    // `people.get` has to be tested before `matches`, which would fail on a member who is gone.
    const found = spammers
      .where((one) => one.collection === collection && people.get(one.userid) && matches(one, words))
      .sort((a, b) => b.added.localeCompare(a.added))
    const { entries, context } = call.pageAfter(found, ({ added }) => added)
    return { spammers: entries.map((entry) => record(entry, call)), context }
  },

  POST: (call) => {
    const collection = call.text('collection') as SpammerCollection
    if (collection === 'Whitelisted') mustSupport(call.me)
    else if (collection === 'PendingAdd') mustVolunteer(call.me)
    else refuse('Spammers are reported first')
    const { id: userid } = people.get(call.number('userid')) ?? refuse('No such member')
    if (spammers.find((one) => one.userid === userid)) refuse('This member is on the list already')
    const reason = call.text('reason')
    return { id: spammers.add({ userid, reason, collection, byuserid: call.me.id, added: now() }).id }
  },

  PATCH: (call) => {
    const { me, fields } = call
    const entry = find(call)
    // Looks for the key and not its value, so that a request can also clear `heldby`.
    if ('heldby' in fields) {
      mustHave(me, 'SpamAdmin')
      entry.heldby = call.optionalNumber('heldby') ?? null
      return
    }
    const collection = call.text('collection')
    if (collection === 'PendingRemove') mustVolunteer(me)
    else if (['Spammer', 'Whitelisted'].includes(collection)) mustHave(me, 'SpamAdmin')
    else refuse('Unknown list')
    // A move to another collection ends the hold.
    Object.assign(entry, { collection, heldby: null })
  },

  DELETE: (call) => {
    mustHave(call.me, 'SpamAdmin')
    spammers.delete(find(call).id)
  },
})
