/*
 * Lets two related accounts become one. A moderator takes a pair off the list of related accounts,
 * either to drop it or to turn it into an offer, whose id and `uid` go into a link. Whoever has
 * both can look at the offer and accept or reject it, which closes it.
 */
import type { MergeAccount } from '../../src/records/merge'
import { mustModerate } from '../data/groups'
import { Table } from '../data/network'
import { people } from '../data/people'
import { findPair, groupOfPair, joinAccounts, relatedPairs } from '../data/related'
import { deny, open, refuse, resource, type Call } from '../server/server'

interface Offer {
  id: number
  uid: string
  user1: number
  user2: number
}

const offers = new Table<Offer>(() => [{ id: 1, uid: 'sandbox', user1: 5, user2: 7 }])

/**
 * A wrong `uid` gives the same result as an unknown id.
 */
const find = (call: Call) => {
  const offer = offers.get(call.number('id'))
  return offer?.uid === call.text('uid') ? offer : undefined
}

function account(id: number): MergeAccount | undefined {
  const person = people.get(id)
  return person && { id, name: person.displayname, email: person.email, logins: [{ type: 'Native' }] }
}

/** Takes a pair off the list that moderators review. */
function settle(call: Call) {
  const pair = findPair(call.number('user1'), call.number('user2')) ?? refuse('No such pair')
  mustModerate(call.me, groupOfPair(pair) ?? deny())
  relatedPairs.delete(pair.id)
  return pair
}

resource('/merge', {
  GET: open((call) => {
    const offer = find(call)
    return offer ? { merge: { id: offer.id, user1: account(offer.user1), user2: account(offer.user2) } } : {}
  }),

  PUT: (call) => {
    const { user1, user2 } = settle(call)
    const { id, uid } = offers.add({ uid: crypto.randomUUID(), user1, user2 })
    console.log(`Mail to ${people.get(user1)!.email}: ${call.origin}/merge?id=${id}&uid=${uid}`)
  },

  DELETE: (call) => void settle(call),

  POST: open((call) => {
    const action = call.text('action')
    if (!['Accept', 'Reject'].includes(action)) refuse('Unknown action')
    const offer = find(call) ?? refuse('This offer is no longer open.')
    const [stays, gone] = ['user1', 'user2'].map((name) => {
      const id = call.number(name)
      // The request says which account stays: with an offer for 5 and 7, user1=7 and user2=5 keep
      // 7. Ids outside the offer yield false, and people who are gone undefined; both are refused
      // below.
      return (id === offer.user1 || id === offer.user2) && people.get(id)
    })
    if (!stays || !gone || stays === gone) refuse('This offer is about other accounts.')
    if (action === 'Accept') joinAccounts(gone as typeof stays, stays)
    // Rejecting closes the offer too, so it is answered once.
    offers.delete(offer.id)
  }),
})
