/*
 * Runs the app's real clients against a faked transport, to check both what they send and what
 * they make of an answer. `setUp` gives each case its own clients, one fixed payload and a record
 * of the requests. The tables then pair a call with the fields it must send, or a sparse payload
 * with the result that screens can use. Because the requests pass through the real axios instance
 * and its interceptors, the cases cover the shared handling of answers as well as the single
 * client.
 */
import axios from 'axios'
import { expect, it } from 'vitest'
import { createApi, type Api } from '.'
import { isRefusal, MissingPayloadError } from './errors'

/** The app's clients, with a server that gives the same answer to everything and keeps the requests. */
function setUp(payload: object) {
  // Holds one flat object for each request, in the order in which they were sent.
  const sent: object[] = []
  // Has to be set before `createApi` runs, because an axios instance copies the defaults when it
  // is created.
  axios.defaults.adapter = async (config) => {
    // A request that names its method in the override header is recorded under that name, whatever
    // method carries it.
    const method = config.headers.get('X-HTTP-Method-Override') ?? config.method?.toUpperCase()
    // The fields come from the query if there is one, otherwise from the JSON body. They are
    // spread last, so a field called `method` or `url` would replace the recorded one.
    sent.push({ method, url: config.url, ...(config.params ?? JSON.parse(config.data)) })
    // The payload follows `ret: 0`, so a case can bring its own `ret`, as the signed-out ones do.
    // The HTTP status stays 200 even then.
    return { data: { ret: 0, ...payload }, status: 200, statusText: 'OK', headers: {}, config }
  }
  const api = createApi({
    restored: Promise.resolve(),
    // Nobody is signed in, so no request carries an `Authorization` header.
    user: () => undefined,
    sessionId: () => undefined,
    pushAccepted: () => null,
    check: async () => {},
    suspended: () => false,
    maintenance: () => {},
    transferred: () => {},
    signedOut: () => {},
  })
  return { api, sent }
}

// The 7 in the fake answer comes back from `add` as the new id, and must then turn up in the
// change and the deletion.
it('lists, adds, changes and deletes invitations', async () => {
  const { api, sent } = setUp({ id: 7 })
  await api.invitation.fetch()
  const id = await api.invitation.add({ email: 'friend@example.test' })
  await api.invitation.save({ id })
  await api.invitation.del(id)
  // Only the end of the address is compared, since the host before it comes from the settings.
  const url = expect.stringMatching(/\/api\/invitation$/)
  expect(sent).toMatchObject([
    { method: 'GET', url },
    { method: 'PUT', url, email: 'friend@example.test' },
    { method: 'PATCH', url, id: 7 },
    { method: 'DELETE', url, id: 7 },
  ])
})

/**
 * Stands for a number that the test can't foresee, so only its type is compared.
 */
const bust = expect.any(Number)

// Each row holds the end of the path, the call, and the complete set of fields that may go with
// it.
it.each<[string, (api: Api) => Promise<unknown>, object]>([
  ['logo', ({ logo }) => logo.fetch(), {}],
  ['domains', ({ domain }) => domain.suggest('b.tset'), { domain: 'b.tset' }],
  ['export', (api) => api.export.start(), { dup: expect.any(Number) }],
  ['export', (api) => api.export.fetch({ id: 1, tag: 'a' }), { id: 1, tag: 'a' }],
  ['locations', ({ location }) => location.findPostcode('SB1 1AA'), { typeahead: 'SB1 1AA' }],
  ['locations', ({ location }) => location.findPostcodeAt({ lat: 52, lng: -1 }), { lat: 52, lng: -1 }],
  ['user', ({ user }) => user.engaged('7'), { engageid: '7' }],
  ['session', ({ session }) => session.login({ yahoocodelogin: 'a' }), { yahoocodelogin: 'a' }],
  ['image', ({ image }) => image.rotate(1, 90, 'message'), { id: 1, rotate: 90, bust }],
  ['image', ({ image }) => image.rotate(1, 90, 'user'), { id: 1, rotate: 90, bust, user: true }],
  [
    'image',
    ({ image }) => image.rotate(1, -90, 'story'),
    { id: 1, rotate: -90, bust, story: 1, imgtype: 'Story' },
  ],
])('sends to /%s only the fields of the request', async (path, call, fields) => {
  // One payload serves all rows, so it holds side by side what the different calls look for in
  // their answers.
  const { api, sent } = setUp({ id: 1, tag: 'a', suggestions: [], locations: [], export: {} })
  await call(api)
  // Takes the first request only. What remains after method and address must equal the expected
  // fields, so an extra field with a value fails the row, though `toEqual` passes over keys that
  // are `undefined`.
  const { method, url, ...rest } = sent[0] as { method: string; url: string }
  expect([url.endsWith(`/api/${path}`), rest]).toEqual([true, fields])
})

it('hands over where the log of a member goes on, as it came', async () => {
  const { api } = setUp({ user: { id: '1' }, logcontext: { id: '20' } })
  // The id of the member turns from '1' into the number 1, while the id within `logcontext` must
  // stay the string '20'.
  expect(await api.user.fetch({ id: 1 })).toEqual({ id: 1, logcontext: { id: '20' } })
})

it('does not take a signed-out answer for an empty list of job adverts', async () => {
  // Replaces the default `ret: 0`. `listOf` would give an empty list for this answer, but here the
  // call has to fail.
  const { api } = setUp({ ret: 1, status: 'Not logged in' })
  await expect(api.job.fetch({ location: 'SB1 1AA' })).rejects.toThrow(MissingPayloadError)
})

const period = { start: '2030-01-01', end: '2030-02-01' }
/**
 * The one well-formed figure: it must survive when the entry without a date is dropped.
 */
const dated = { date: '2030-01-02', count: 1 }

// The answer here is `ret: 0` and nothing else, which these calls must read as an empty list and
// not as a missing payload.
it.each<[string, (api: Api) => Promise<unknown>]>([
  ['posts', async ({ message }) => (await message.fetchMessages({})).messages],
  ['chats', ({ chat }) => chat.listChats({})],
  ['hand-overs', ({ tryst }) => tryst.fetch()],
  ['users', ({ user }) => user.search({ search: 'nobody' })],
  ['saved searches', ({ usersearch }) => usersearch.list()],
])('takes an answer without a list of %s for an empty one', async (_, call) => {
  expect(await call(setUp({}).api)).toEqual([])
})

it.each<[string, (api: Api) => Promise<unknown>]>([
  ['post', ({ message }) => message.fetch({ id: 1 })],
  ['chat', ({ chat }) => chat.fetchChat(1)],
])('takes a %s for gone when it is left out, but not for somebody signed out', async (_, call) => {
  // `catch` turns the rejection into a value that can be examined. As `ret` is 0 in this answer,
  // only a `GoneError` can count as a refusal.
  expect(isRefusal(await call(setUp({}).api).catch((error) => error))).toBe(true)
  const signedOut = { ret: 1, status: 'Not logged in' }
  expect(isRefusal(await call(setUp(signedOut).api).catch((error) => error))).toBe(false)
})

// Each row names the gap, then gives the payload with that gap, the call that reads it, and the
// part of the result that matters.
it.each<[string, object, (api: Api) => Promise<unknown>, unknown]>([
  [
    'a post without type and subject',
    { message: { id: 1, subject: null } },
    ({ message }) => message.fetch({ id: 1 }),
    { id: 1, type: 'Other', subject: '' },
  ],
  [
    'a held chat message whose people and community are gone',
    { chatmessages: [{ id: 1, chatid: 2, userid: 3, fromuser: null, group: null }] },
    ({ chat }) => chat.fetch(null, {}),
    { chatmessages: [{ id: 1, date: '', chatroom: { id: 2 }, fromuser: { id: 3 }, touser: {}, group: {} }] },
  ],
  [
    'a member who is named as `fromuser`',
    { members: [{ id: 1, fromuser: 3, relatedto: { id: 2, fromuser: 4 } }] },
    ({ memberships }) => memberships.fetchMembers({ collection: 'Related' }),
    { members: [{ userid: 3, relatedto: { userid: 4 } }] },
  ],
  [
    'a counter of volunteering opportunities under its plural',
    {
      work: { pendingvolunteerings: 2 },
      groupwork: { 1: { pendingvolunteerings: 1 } },
      groups: [{ id: 1, work: { pendingvolunteerings: 1 } }, { id: 2 }],
    },
    ({ session }) => session.fetch({ components: ['work', 'groups'] }),
    {
      work: { pendingvolunteering: 2 },
      groupwork: { 1: { pendingvolunteering: 1 } },
      groups: [{ work: { pendingvolunteering: 1 } }, { id: 2 }],
    },
  ],
  [
    'feedback without its author',
    { members: [{ id: 1, fromuser: 3, user: null }] },
    ({ memberships }) => memberships.fetchFeedback({}),
    { members: [{ user: { id: 3 } }] },
  ],
  [
    'a spammer without an account',
    { spammers: [{ id: 1, user: null }] },
    ({ spammers }) => spammers.fetch({ collection: 'Spammer' }),
    { spammers: [] },
  ],
  [
    'a figure without a date, beside an empty dashboard',
    { dashboard: false, components: { Weight: [{ date: null, count: 2 }, dated] } },
    ({ dashboard }) => dashboard.fetch({ components: ['Weight'], ...period }),
    { Weight: [dated] },
  ],
  [
    'a configuration without messages',
    { config: { id: 1, stdmsgs: null } },
    ({ modconfigs }) => modconfigs.fetchConfig({ id: 1 }),
    { stdmsgs: [] },
  ],
  [
    'a task without its photos',
    { microvolunteering: { type: 'PhotoRotate', photos: null } },
    async ({ microvolunteering }) => ({
      task: await microvolunteering.challenge({ types: ['PhotoRotate'] }),
    }),
    { task: undefined },
  ],
])('makes %s safe to show', async (_, payload, call, expected) => {
  // `toMatchObject` ignores further fields of an object but compares the length of arrays, so an
  // expected empty list proves that the entry was dropped. It needs an object to compare, which is
  // why the row without photos wraps its result in `task`.
  expect(await call(setUp(payload).api)).toMatchObject(expected as object)
})
