import { expect, test } from '@playwright/test'
import type { Member } from '../../src/records/member'
import type { Message } from '../../src/records/message'
import { useMembersStore } from '../../src/store/members'
import { useMessagesStore } from '../../src/store/messages'
import { useFakeApi } from '../../src/testing/stores'

const HELD = 10_000
const PAGE = 50

const post = (id: number): Message => {
  const arrival = new Date(1.7e12 + id * 1000).toISOString()
  return {
    ...{ id, type: 'Offer', subject: `OFFER: Chair ${id} (Ashcombe SB1)`, arrival },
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

const stores = {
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

/** The median milliseconds of a call, which a pause of the machine doesn't affect. */
async function timed(call: () => unknown) {
  const times: number[] = []
  for (let round = 0; round < 41; round++) {
    const start = performance.now()
    await call()
    times.push(performance.now() - start)
  }
  return times.sort((a, b) => a - b)[20]
}

for (const [name, open] of Object.entries(stores)) {
  test(`${HELD} ${name} held: reading one, and adding a page of ${PAGE}`, async () => {
    const { read, add } = open()
    await add(HELD)
    const READS = 1000
    const reading = await timed(() => {
      for (let n = 1; n <= READS; n++) if (!read(n * 10)) throw new Error(`${n * 10} is missing`)
    })
    const adding = await timed(() => add(PAGE))
    console.log(
      `${HELD} ${name} held: ${((reading! / READS) * 1000).toFixed(2)} µs to read one, ${adding!.toFixed(2)} ms to add ${PAGE}`,
    )
    // Walking or copying the whole list takes many times as long.
    expect(reading! / READS).toBeLessThan(0.02)
    expect(adding).toBeLessThan(2)
  })
}
