/*
 * Calls the API clients' methods one by one against a sandbox server, to prove that it answers
 * them. The table of calls holds one function per method, grouped by client, and describe.each and
 * it.each turn it into a test apiece. Each test restarts the network, gets an administrator's
 * clients, makes its call and looks at the ret of the answer. Because of the restart, a call may
 * change or delete what it likes, and none may count on what another has done.
 */
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import type { Api } from '../src/api'
import type { BaseAPI } from '../src/api/BaseAPI'
import { restartNetwork } from '.'
import { clientsOf, startSandbox, stopSandbox } from './testing'

/**
 * Takes off what a client inherits from BaseAPI, so that the table asks only for the methods that
 * the client adds itself.
 */
type Methods<Client> = Exclude<keyof Client, keyof BaseAPI>
/**
 * Gets all clients, not just its own, so that a call can first make what it needs; the answer is
 * unknown because its shape differs from method to method.
 */
type Call = (api: Api) => unknown

const photo = new Blob(['<svg/>'], { type: 'image/svg+xml' })

/**
 * One call of every method of every client, as a Support volunteer who may do everything. The types miss
 * whatever is left out, and each call must be accepted by a fresh sandbox.
 */
const calls: { [client in keyof Api]: Record<Methods<Api[client]>, Call> } = {
  admins: {
    fetch: ({ admins }) => admins.fetch({ groupid: 1 }),
    add: ({ admins }) => admins.add({ groupid: null, subject: 'Hello', text: 'Everybody' }),
    patch: ({ admins }) => admins.patch({ id: 1, subject: 'Swap day', pending: 1 }),
    del: ({ admins }) => admins.del({ id: 1 }),
    hold: ({ admins }) => admins.hold(1),
    // Takes 2 where hold takes 1: the restart between tests undoes the hold, so release cannot
    // build on it.
    release: ({ admins }) => admins.release(2),
  },
  alert: {
    fetch: ({ alert }) => alert.fetch({ id: 1 }),
    add: ({ alert }) =>
      alert.add({
        from: 'info',
        subject: 'Hello',
        text: 'Volunteers',
        askclick: 1,
        tryhard: 0,
        groupid: 'AllTrovana',
      }),
    record: ({ alert }) => alert.record({ id: 1 }),
  },
  authority: {
    fetch: ({ authority }) => authority.fetch({ id: 1 }),
  },
  comment: {
    fetch: ({ comment }) => comment.fetch({ groupid: 1 }),
    add: ({ comment }) => comment.add({ userid: 5, groupid: 1, user1: 'Kind', flag: false }),
    save: ({ comment }) => comment.save({ id: 2, groupid: 1, user1: 'Kind', date: '', reviewed: '' }),
    del: ({ comment }) => comment.del(2),
  },
  dashboard: {
    fetch: ({ dashboard }) =>
      dashboard.fetch({ components: ['Weight'], start: '2024-01-01', end: '2024-02-01', systemwide: true }),
    fetchHeatmap: ({ dashboard }) => dashboard.fetchHeatmap(),
  },
  domain: { suggest: ({ domain }) => domain.suggest('sandbox.tset') },
  group: {
    list: ({ group }) => group.list({ grouptype: 'Trovana', support: true }),
    fetch: ({ group }) => group.fetch({ id: 1, polygon: true, showmods: true, sponsors: true }),
    patch: ({ group }) => group.patch({ id: 1, tagline: 'New' }),
    // The polygon's ring ends on 0 0, the point that it began with, as well-known text demands.
    add: ({ group }) =>
      group.add({
        nameshort: 'New',
        namefull: 'New Trovana',
        cga: 'POLYGON((0 0,0 1,1 1,0 0))',
        lat: 0,
        lng: 0,
      }),
    removeFacebook: ({ group }) => group.removeFacebook(1, 2),
  },
  image: {
    upload: ({ image }) => image.upload({ photo, imgtype: 'Message', imgflag: 'message' }),
    // Uploads a picture first, because rotate needs the id of one, and the id comes only with the
    // answer.
    rotate: async ({ image }) => {
      const { id } = await image.upload({ photo, imgtype: 'Message', imgflag: 'message' })
      return image.rotate(id, 90, 'message')
    },
  },
  location: {
    typeahead: ({ location }) => location.typeahead('SB1'),
    nearest: ({ location }) => location.nearest({ lat: 52.5, lng: -1.5 }),
  },
  logo: { fetch: ({ logo }) => logo.fetch() },
  logs: {
    fetch: ({ logs }) => logs.fetch({ logtype: 'messages', groupid: 1, limit: 50 }),
  },
  memberships: {
    fetchMembers: ({ memberships }) =>
      memberships.fetchMembers({ groupid: 1, collection: 'Approved', filter: 1, search: 'oscar' }),
    fetchFeedback: ({ memberships }) => memberships.fetchFeedback({ limit: 1000 }),
    // Names the membership by userid and groupid together, since one person can belong to several
    // groups.
    update: ({ memberships }) => memberships.update({ userid: 9, groupid: 1, ourpostingstatus: 'MODERATED' }),
    joinGroup: ({ memberships }) => memberships.joinGroup({ userid: 4, groupid: 1 }),
    leaveGroup: ({ memberships }) => memberships.leaveGroup({ userid: 9, groupid: 1 }),
    ban: ({ memberships }) => memberships.ban({ userid: 9, groupid: 1 }),
    unban: ({ memberships }) => memberships.unban({ userid: 14, groupid: 1 }),
    hold: ({ memberships }) => memberships.hold({ userid: 18, groupid: 1 }),
    release: ({ memberships }) => memberships.release({ userid: 19, groupid: 1 }),
    reply: ({ memberships }) => memberships.reply({ userid: 9, groupid: 1 }, { body: 'Welcome!' }),
    delete: ({ memberships }) => memberships.delete({ userid: 9, groupid: 1 }),
    happinessReviewed: ({ memberships }) =>
      memberships.happinessReviewed({ userid: 29, groupid: 1, happinessid: 1 }),
  },
  message: {
    fetch: ({ message }) => message.fetch({ id: 101, messagehistory: true }),
    fetchMessages: ({ message }) => message.fetchMessages({ groupid: 1, collection: 'Pending', limit: 2 }),
    fetchOnMap: ({ message }) => message.fetchOnMap({ subaction: 'mygroups' }),
    update: ({ message }) => message.update({ action: 'BackToPending', id: 144 }),
    save: ({ message }) =>
      message.save({ id: 101, msgtype: 'Wanted', item: 'Bookcase', attachments: [1001] }),
    put: ({ message }) => message.put({ msgtype: 'Offer', item: 'Chair', location: 'SB1 1AA', groupid: 1 }),
    // Puts the post without a group, unlike the call of put above, then hands its id and an email
    // address to joinAndPost.
    joinAndPost: async (api) => {
      const { id } = await api.message.put({ msgtype: 'Offer', item: 'Chair', location: 'SB1 1AA' })
      return api.message.joinAndPost(id, 'admin@sandbox.test')
    },
    // Makes a post of its own and deletes that one, so the call does not hang on the number of a
    // post in the starting data.
    del: async (api) => api.message.del((await api.message.put({ item: 'Chair' })).id),
    intend: async (api) => api.message.intend((await api.message.put({ item: 'Chair' })).id, 'Taken'),
    view: ({ message }) => message.view(144),
    approve: ({ message }) => message.approve(101, 1),
    reject: ({ message }) => message.reject(101, 1, { subject: 'Your post', body: 'Please add a photo.' }),
    // A different method from del: it takes a second argument, like approve and reject, and works
    // on a post that the starting data must hold.
    delete: ({ message }) => message.delete(144, 1),
    reply: ({ message }) => message.reply(101, 1, { subject: 'Your post', body: 'How big is it?' }),
    spam: ({ message }) => message.spam(112, 1),
    hold: ({ message }) => message.hold(101),
    release: ({ message }) => message.release(105),
    approveEdits: ({ message }) => message.approveEdits(131),
    // Uses post 131 again, which works because the restart brings back the edits that approveEdits
    // has dealt with.
    revertEdits: ({ message }) => message.revertEdits(131),
    partnerConsent: ({ message }) => message.partnerConsent(144, 'lovejunk'),
    addBy: async (api) => api.message.addBy((await api.message.put({ item: 'Chair' })).id, 9, 1),
    removeBy: async (api) => api.message.removeBy((await api.message.put({ item: 'Chair' })).id, null),
  },
  modconfigs: {
    fetchConfig: ({ modconfigs }) => modconfigs.fetchConfig({ id: 1, configuring: true }),
    addModConfig: ({ modconfigs }) => modconfigs.addModConfig({ name: 'A copy', id: 1 }),
    patchConfig: ({ modconfigs }) => modconfigs.patchConfig({ id: 1, messageorder: '[2,1]' }),
    deleteConfig: ({ modconfigs }) => modconfigs.deleteConfig({ id: 5 }),
    fetchStdMsg: ({ modconfigs }) => modconfigs.fetchStdMsg(1),
    addStdMsg: ({ modconfigs }) => modconfigs.addStdMsg({ configid: 1, title: 'Thanks', action: 'Leave' }),
    patchStdMsg: ({ modconfigs }) => modconfigs.patchStdMsg({ id: 1, title: 'Welcome' }),
    deleteStdMsg: ({ modconfigs }) => modconfigs.deleteStdMsg({ id: 1, configid: 1 }),
  },
  session: {
    fetch: ({ session }) => session.fetch({ components: ['me', 'groups', 'work'] }),
    save: ({ session }) => session.save({ displayname: 'Somebody' }),
    login: ({ session }) => session.login({ u: 5, k: 'sandbox' }),
    logout: ({ session }) => session.logout(),
    // The one call that must be refused: it stands in REFUSED, so a ret in its answer has to be
    // above 0.
    forget: ({ session }) => session.forget(),
    related: ({ session }) => session.related([1, 5]),
    lostPassword: ({ session }) => session.lostPassword('member@sandbox.test'),
    unsubscribe: ({ session }) => session.unsubscribe('member@sandbox.test'),
  },
  spammers: {
    fetch: ({ spammers }) => spammers.fetch({ collection: 'PendingAdd' }),
    add: ({ spammers }) => spammers.add({ userid: 20, reason: 'Sells', collection: 'PendingAdd' }),
    patch: ({ spammers }) => spammers.patch({ id: 1, userid: 21, collection: 'Spammer' }),
    del: ({ spammers }) => spammers.del({ id: 1, userid: 21 }),
  },
  status: {
    fetch: ({ status }) => status.fetch(),
  },
  user: {
    fetch: ({ user }) => user.fetch({ id: 5, info: true }),
    search: ({ user }) => user.search({ search: 'vera', emailhistory: true }),
    isInUse: ({ user }) => user.isInUse('member@sandbox.test'),
    add: ({ user }) => user.add('a@b.test'),
    save: ({ user }) => user.save({ id: 5, groupid: 1, ourPostingStatus: 'DEFAULT' }),
    rate: ({ user }) => user.rate({ id: 5, rating: 'Down', reason: 'Rude', text: 'Shouted.' }),
    ratingReviewed: ({ user }) => user.ratingReviewed(2),
    unbounce: ({ user }) => user.unbounce(13),
    addEmail: ({ user }) => user.addEmail(5, 'mel@example.test', true),
    removeEmail: ({ user }) => user.removeEmail(5, 'member@sandbox.test'),
    merge: ({ user }) => user.merge({ id1: 7, id2: 5, reason: 'One person' }),
    purge: ({ user }) => user.purge(14),
    engaged: ({ user }) => user.engaged('1'),
    signUp: ({ user }) =>
      user.signUp({ firstname: 'A', lastname: 'B', email: 'a@b.test', password: 'secret' }),
  },
}

// POST /session answers a refusal as a result, not as a failure.
const REFUSED = ['session.forget']

// One sandbox serves all tests of the file; restartNetwork, not a new server, separates them.
beforeAll(startSandbox)
afterAll(stopSandbox)

// Object.entries gives pairs of a name and a value, and %s takes the name, so a test is found
// under 'message', then 'joinAndPost'. The cast gives the records of the different clients one
// common type.
describe.each(Object.entries(calls))('%s', (client, methods) => {
  it.each(Object.entries(methods as Record<string, Call>))('%s', async (method, call) => {
    // Comes before clientsOf, so that the administrator's clients are made for the restarted
    // network and not for the one that the last test changed.
    restartNetwork(0)
    // A call that throws rejects here and fails the test, so methods whose answer has no ret are
    // checked too.
    const answer = (await call(await clientsOf('admin'))) as { ret?: number } | undefined
    // An accepted call with ret 0 gives false, and its name is not in REFUSED, so false meets
    // false; session.forget with ret 1 gives true on both sides. An answer without a number in ret
    // passes.
    if (typeof answer?.ret === 'number') expect(answer.ret > 0).toBe(REFUSED.includes(`${client}.${method}`))
  })
})
