import type { Member } from '../../src/records/member'
import type { Message } from '../../src/records/message'
import { useMembersStore } from '../../src/store/members'
import { useMessagesStore } from '../../src/store/messages'
import { useFakeApi } from '../../src/testing/stores'

const post = (id: number): Message => {
  const arrival = new Date(1.7e12 + id * 1000).toISOString()
  return {
    id,
    type: 'Offer',
    subject: `OFFER: Chair ${id} (Ashcombe SB1)`,
    arrival,
    groups: [{ id: 1, groupid: 1, collection: 'Pending', arrival }],
    fromuser: { id, displayname: `Member ${id}` },
  }
}

const member = (id: number): Member => ({ id, userid: id, groupid: 1, displayname: `Member ${id}` })

/** Makes as many new records as are asked for. */
function maker<Entry>(make: (id: number) => Entry) {
  let last = 0
  return ({ limit = 0 }) => Array.from({ length: limit }, () => make(++last))
}

const accepted = { ret: 0, status: 'Success' }

/**
 * Each opens a store to which any number of records can be added.
 *
 * @public The benchmark imports it through Vite, which the search for unused code doesn't see.
 */
export const stores = {
  posts: () => {
    const more = maker(post)
    useFakeApi({ message: { fetchMessages: async (query) => ({ ...accepted, messages: more(query) }) } })
    const store = useMessagesStore()
    return {
      read: (id: number) => store.get(id),
      add: (limit: number) => store.fetchMessages({ collection: 'Pending', limit }),
    }
  },
  members: () => {
    const more = maker(member)
    useFakeApi({ memberships: { fetchMembers: async (query) => ({ ...accepted, members: more(query) }) } })
    const store = useMembersStore()
    return {
      read: (userid: number) => store.getByUserId(userid),
      add: (limit: number) => store.fetchMembers({ collection: 'Approved', limit }),
    }
  },
}
