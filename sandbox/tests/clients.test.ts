/*
 * Runs the entries of the `calls` table against the sandbox and checks two things: that the call
 * is accepted, and that its answers read the same however the server writes numbers and flags. The
 * loop at the end turns each entry into a test. A hook in axios, set before the first test,
 * collects the raw bodies; a test restarts the network, takes an admin's clients, makes its call
 * and then reads the collected bodies in two forms. Entries therefore rely on what a fresh network
 * holds and on nothing an earlier entry did.
 */
import axios from 'axios'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import type { Api } from '../../src/api'
import type { BaseAPI } from '../../src/api/BaseAPI'
import { readAnswer } from '../../src/api/readAnswer'
import { restartNetwork } from '..'
import { clientsOf, startSandbox, stopSandbox } from './testing'

/**
 * `keyof` lists public members alone, so protected helpers of a client need no entry, and what
 * clients inherit from `BaseAPI` is taken out as well. An entry for a method that no longer exists
 * is a type error too.
 */
type Methods<Client> = Exclude<keyof Client, keyof BaseAPI>
/**
 * The result is `unknown` because the clients answer in many shapes; the loop at the end looks at
 * no more than a numeric `ret`.
 */
type Call = (api: Api) => unknown

/**
 * A ring has to close, so the last point repeats the first: 0 0, 0 1, 1 1 and 0 0 again enclose a
 * triangle.
 */
const OUTLINE = 'POLYGON((0 0,0 1,1 1,0 0))'
const photo = new Blob(['<svg/>'], { type: 'image/svg+xml' })

/**
 * Start and end of one date, two hours apart and in this order, for the `addDate` of both events
 * and opportunities.
 */
const [TEN, NOON] = ['2030-05-04T10:00:00Z', '2030-05-04T12:00:00Z']
/**
 * All that `add` needs for an area. `patch` and `del` first add one from it, and `patch` then
 * takes its 20 minutes down to 5.
 */
const AREA = { minutes: 20, locationid: 1, nickname: 'Work' }
/**
 * `as const` keeps `period` as the literal 'This'; widened to `string`, it would not fit a
 * parameter that is limited to certain words.
 */
const DECLARATION = { period: 'This', fullname: 'Adam Stone', homeaddress: '1 Hill Road, SB1 1AA' } as const

/**
 * One id serves six methods, though approving or rejecting ends the review, because the network is
 * restarted before each of them. The message has to begin in a state that both `hold` and
 * `release` accept.
 */
const HELD_MESSAGE = 30_001

/**
 * Resolves to the id of a room with user 9, so the calls that need a room don't depend on the ones
 * the network begins with. The `!` is there because the client's type allows for no id.
 */
const openChat = async ({ chat }: Api) => (await chat.openChat({ chattype: 'User2User', userid: 9 }))!

/**
 * Resolves to the id of the new arrangement. It stands in the table as the `add` entry itself and
 * also prepares `edit`, `confirm`, `decline` and `delete`, which need an arrangement to work on.
 */
const arrange = ({ tryst }: Api) => tryst.add({ user1: 4, user2: 9, arrangedfor: '2030-01-01T10:00:00Z' })

/**
 * One call of every method of every client, as a Support volunteer who may do everything. The types miss
 * whatever is left out, and each call must be accepted by a fresh sandbox. Invitations have no screen and no
 * place in the sandbox: `src/api/index.test.ts` covers their client.
 */
const calls: { [client in Exclude<keyof Api, 'invitation'>]: Record<Methods<Api[client]>, Call> } = {
  activity: {
    fetch: ({ activity }) => activity.fetch(),
  },
  address: {
    fetch: ({ address }) => address.fetch(),
    fetchProperties: ({ address }) => address.fetchProperties(1),
    add: ({ address }) => address.add({ pafid: 101, instructions: null }),
    // The inner `add` finishes before `patch` is called, since its id is an argument. Entries that
    // need a record of their own make it this way, within the call, because nothing is kept from
    // one entry to the next.
    patch: async ({ address }) => address.patch({ id: await address.add({ pafid: 101 }), lat: 52, lng: -1 }),
    del: async ({ address }) => address.del(await address.add({ pafid: 101 })),
  },
  admins: {
    fetch: ({ admins }) => admins.fetch({ groupid: 1 }),
    add: ({ admins }) => admins.add({ groupid: null, subject: 'Hello', text: 'Everybody' }),
    patch: ({ admins }) => admins.patch({ id: 1, subject: 'Swap day', pending: 1 }),
    del: ({ admins }) => admins.del({ id: 1 }),
    hold: ({ admins }) => admins.hold(1),
    // Number 2 and not the 1 that `hold` takes: that hold is gone once the network restarts, so
    // `release` needs an announcement it can release from the start.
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
  bandit: {
    choose: ({ bandit }) => bandit.choose({ uid: 'donation' }),
    shown: ({ bandit }) => bandit.shown({ uid: 'donation', variant: 'video' }),
    chosen: ({ bandit }) => bandit.chosen({ uid: 'donation', variant: 'video', score: 2 }),
  },
  chat: {
    fetch: ({ chat }) => chat.fetch(1, { limit: 5 }),
    listChats: ({ chat }) => chat.listChats({ chattypes: ['User2Mod'], search: 'sofa', summary: true }),
    fetchChat: ({ chat }) => chat.fetchChat(1),
    // Takes the whole `api` instead of picking out `chat`, because the `openChat` helper wants all
    // the clients. The room exists before `markSeen` runs.
    markSeen: async (api) => api.chat.markSeen(await openChat(api)),
    openChat: ({ chat }) => chat.openChat({ chattype: 'User2Mod', groupid: 1, userid: 5 }),
    send: async (api) => api.chat.send({ roomid: await openChat(api), message: 'Hello' }),
    nudge: async (api) => api.chat.nudge(await openChat(api)),
    hideChat: async (api) => api.chat.hideChat(await openChat(api)),
    blockChat: async (api) => api.chat.blockChat(await openChat(api)),
    unseenCount: ({ chat }) => chat.unseenCount(['User2User', 'User2Mod']),
    typing: async (api) => api.chat.typing(await openChat(api)),
    referToSupport: async (api) => api.chat.referToSupport(await openChat(api)),
    hold: ({ chat }) => chat.hold(HELD_MESSAGE),
    release: ({ chat }) => chat.release(HELD_MESSAGE),
    redact: ({ chat }) => chat.redact(HELD_MESSAGE),
    reject: ({ chat }) => chat.reject(HELD_MESSAGE),
    approve: ({ chat }) => chat.approve(HELD_MESSAGE),
    whitelist: ({ chat }) => chat.whitelist(HELD_MESSAGE),
    // The reply is asked for on a message, so the room is opened once and kept in a variable: the
    // message and the request have to name the same room.
    rsvp: async (api) => {
      const roomid = await openChat(api)
      return api.chat.rsvp(roomid, (await api.chat.send({ roomid, message: 'Hello' })).id, 1)
    },
  },
  comment: {
    fetch: ({ comment }) => comment.fetch({ groupid: 1 }),
    add: ({ comment }) => comment.add({ userid: 5, groupid: 1, user1: 'Kind', flag: false }),
    save: ({ comment }) => comment.save({ id: 2, groupid: 1, user1: 'Kind', date: '', reviewed: '' }),
    del: ({ comment }) => comment.del(2),
  },
  communityevent: {
    fetch: ({ communityevent }) => communityevent.fetch({ pending: true, limit: 2 }),
    add: ({ communityevent }) => communityevent.add({ title: 'Swap day' }),
    save: ({ communityevent }) => communityevent.save({ id: 11, pending: false }),
    del: ({ communityevent }) => communityevent.del(11),
    addGroup: ({ communityevent }) => communityevent.addGroup(11, 2),
    removeGroup: ({ communityevent }) => communityevent.removeGroup(11, 1),
    setPhoto: ({ communityevent }) => communityevent.setPhoto(11, 1),
    addDate: ({ communityevent }) => communityevent.addDate(11, { start: TEN, end: NOON }),
    // Date 8 is not the one from `addDate` above, which is lost with its network. Both ids must be
    // there in a fresh one.
    removeDate: ({ communityevent }) => communityevent.removeDate(11, 8),
  },
  config: { fetch: ({ config }) => config.fetch({ key: 'app_tx_version_ios_latest' }) },
  dashboard: {
    fetch: ({ dashboard }) =>
      dashboard.fetch({ components: ['Weight'], start: '2024-01-01', end: '2024-02-01', systemwide: true }),
    fetchHeatmap: ({ dashboard }) => dashboard.fetchHeatmap(),
  },
  domain: { suggest: ({ domain }) => domain.suggest('sandbox.tset') },
  donations: {
    fetch: ({ donations }) => donations.fetch(1),
    add: ({ donations }) => donations.add({ userid: 9, amount: 1.5, date: '2024-03-05' }),
  },
  giftaid: {
    get: ({ giftaid }) => giftaid.get(),
    list: ({ giftaid }) => giftaid.list(),
    search: ({ giftaid }) => giftaid.search('nair'),
    save: ({ giftaid }) => giftaid.save(DECLARATION),
    // Declaration 1 is there from the start. The spread fills in the period, name and address, and
    // the fields it lacks are passed as `null`.
    edit: ({ giftaid }) =>
      giftaid.edit({ id: 1, ...DECLARATION, postcode: null, housenameornumber: null, reviewed: true }),
    // `remove` takes no id and so works on the caller's own declaration; saving one first makes
    // sure that there is something to remove.
    remove: async ({ giftaid }) => {
      await giftaid.save(DECLARATION)
      return giftaid.remove()
    },
  },
  export: {
    // `export` is a reserved word and can't name a variable, so the client is renamed while it is
    // picked out.
    start: ({ export: api }) => api.start(),
    fetch: async ({ export: api }) => api.fetch(await api.start()),
  },
  group: {
    list: ({ group }) => group.list({ grouptype: 'Trovana', support: true }),
    fetch: ({ group }) => group.fetch({ id: 1, polygon: true, showmods: true, sponsors: true }),
    patch: ({ group }) => group.patch({ id: 1, tagline: 'New' }),
    add: ({ group }) =>
      group.add({
        nameshort: 'New',
        namefull: 'New Trovana',
        cga: OUTLINE,
        lat: 0,
        lng: 0,
      }),
    removeFacebook: ({ group }) => group.removeFacebook(1, 2),
  },
  image: {
    upload: ({ image }) => image.upload({ photo, imgtype: 'Message', imgflag: 'message' }),
    // An image is uploaded first to have an id to turn. The last argument repeats the `imgflag` of
    // the upload, so that both calls speak of the same kind of image.
    rotate: async ({ image }) => {
      const { id } = await image.upload({ photo, imgtype: 'Message', imgflag: 'message' })
      return image.rotate(id, 90, 'message')
    },
  },
  isochrone: {
    fetch: ({ isochrone }) => isochrone.fetch({ all: true }),
    add: ({ isochrone }) => isochrone.add(AREA),
    patch: async ({ isochrone }) => isochrone.patch({ id: await isochrone.add(AREA), minutes: 5 }),
    del: async ({ isochrone }) => isochrone.del(await isochrone.add(AREA)),
  },
  job: {
    fetch: ({ job }) => job.fetch({ location: 'SB1 1AA' }),
    log: ({ job }) => job.log({ id: 1 }),
  },
  location: {
    typeahead: ({ location }) => location.typeahead('SB1'),
    findPostcode: ({ location }) => location.findPostcode('SB1 1AA'),
    findPostcodeAt: ({ location }) => location.findPostcodeAt({ lat: 52.5, lng: -1.5 }),
    nearest: ({ location }) => location.nearest({ lat: 52.5, lng: -1.5 }),
    fetchWithin: ({ location }) =>
      location.fetchWithin({ swlat: 52, swlng: -2, nelat: 53, nelng: -1, areas: true, dodgy: true }),
    add: ({ location }) => location.add({ name: 'New', polygon: OUTLINE, remap: false }),
    patch: ({ location }) => location.patch({ id: 101, name: 'New', polygon: OUTLINE, remap: false }),
    del: ({ location }) => location.del({ id: 101, groupid: 1, remap: false }),
  },
  logo: { fetch: ({ logo }) => logo.fetch() },
  logs: {
    fetch: ({ logs }) => logs.fetch({ logtype: 'messages', groupid: 1, limit: 50 }),
  },
  memberships: {
    fetch: ({ memberships }) => memberships.fetch({ groupid: 1, collection: 'Approved', limit: 1 }),
    fetchMembers: ({ memberships }) =>
      memberships.fetchMembers({ groupid: 1, collection: 'Approved', filter: 1, search: 'oscar' }),
    fetchFeedback: ({ memberships }) => memberships.fetchFeedback({ limit: 1000 }),
    update: ({ memberships }) => memberships.update({ userid: 9, groupid: 1, ourpostingstatus: 'MODERATED' }),
    joinGroup: ({ memberships }) => memberships.joinGroup({ userid: 4, groupid: 1 }),
    leaveGroup: ({ memberships }) => memberships.leaveGroup({ userid: 9, groupid: 1 }),
    // Unlike its neighbours, which name a person and a group, this one takes the `id` of a record
    // from the member list, so one is fetched first. `delete` below is a separate method with the
    // other kind of argument.
    del: async ({ memberships }) => {
      const { members } = await memberships.fetchMembers({ groupid: 1, collection: 'Approved', limit: 1 })
      return memberships.del(members[0]!.id)
    },
    ban: ({ memberships }) => memberships.ban({ userid: 9, groupid: 1 }),
    // Users 14 and 19, here and in `release`, differ from those in `ban` and `hold` because those
    // changes don't last until the next entry. They have to be banned and held when the network
    // starts.
    unban: ({ memberships }) => memberships.unban({ userid: 14, groupid: 1 }),
    hold: ({ memberships }) => memberships.hold({ userid: 18, groupid: 1 }),
    release: ({ memberships }) => memberships.release({ userid: 19, groupid: 1 }),
    reply: ({ memberships }) => memberships.reply({ userid: 9, groupid: 1 }, { body: 'Welcome!' }),
    delete: ({ memberships }) => memberships.delete({ userid: 9, groupid: 1 }),
    happinessReviewed: ({ memberships }) =>
      memberships.happinessReviewed({ userid: 29, groupid: 1, happinessid: 1 }),
  },
  merge: {
    fetch: ({ merge }) => merge.fetch({ id: '1', uid: 'sandbox' }),
    ask: ({ merge }) => merge.ask({ user1: 5, user2: 7 }),
    ignore: ({ merge }) => merge.ignore({ user1: 5, user2: 7 }),
    // `accept` and `reject` can both answer request 1, with the same `uid` and the same two
    // people, because each finds it open again in its own network.
    accept: ({ merge }) => merge.accept({ id: '1', uid: 'sandbox', user1: 5, user2: 7 }),
    reject: ({ merge }) => merge.reject({ id: '1', uid: 'sandbox', user1: 5, user2: 7 }),
  },
  message: {
    fetch: ({ message }) => message.fetch({ id: 101, messagehistory: true }),
    fetchMessages: ({ message }) => message.fetchMessages({ groupid: 1, collection: 'Pending', limit: 2 }),
    fetchOnMap: ({ message }) => message.fetchOnMap({ subaction: 'mygroups' }),
    update: ({ message }) => message.update({ action: 'BackToPending', id: 144 }),
    save: ({ message }) =>
      message.save({ id: 101, msgtype: 'Wanted', item: 'Bookcase', attachments: [1001] }),
    put: ({ message }) => message.put({ msgtype: 'Offer', item: 'Chair', location: 'SB1 1AA', groupid: 1 }),
    // The post is made without a `groupid`, unlike the one in `put`, and its id is then handed to
    // `joinAndPost` together with an address.
    joinAndPost: async (api) => {
      const { id } = await api.message.put({ msgtype: 'Offer', item: 'Chair', location: 'SB1 1AA' })
      return api.message.joinAndPost(id, 'admin@sandbox.test')
    },
    // An item alone is enough for `put` to give back an id. `intend`, `addBy` and `removeBy` make
    // their message in the same short way and leave the network's own posts alone.
    del: async (api) => api.message.del((await api.message.put({ item: 'Chair' })).id),
    intend: async (api) => api.message.intend((await api.message.put({ item: 'Chair' })).id, 'Taken'),
    view: ({ message }) => message.view(144),
    approve: ({ message }) => message.approve(101, 1),
    reject: ({ message }) => message.reject(101, 1, { subject: 'Your post', body: 'Please add a photo.' }),
    delete: ({ message }) => message.delete(144, 1),
    reply: ({ message }) => message.reply(101, 1, { subject: 'Your post', body: 'How big is it?' }),
    spam: ({ message }) => message.spam(112, 1),
    hold: ({ message }) => message.hold(101),
    release: ({ message }) => message.release(105),
    approveEdits: ({ message }) => message.approveEdits(131),
    // The same message as for `approveEdits`: its edits are waiting again after the restart, so
    // each method can decide on them.
    revertEdits: ({ message }) => message.revertEdits(131),
    partnerConsent: ({ message }) => message.partnerConsent(144, 'lovejunk'),
    addBy: async (api) => api.message.addBy((await api.message.put({ item: 'Chair' })).id, 9, 1),
    removeBy: async (api) => api.message.removeBy((await api.message.put({ item: 'Chair' })).id, null),
  },
  microvolunteering: {
    challenge: ({ microvolunteering }) => microvolunteering.challenge({ types: ['CheckMessage'] }),
    response: ({ microvolunteering }) => microvolunteering.response({ msgid: 144, response: 'Approve' }),
    fetch: ({ microvolunteering }) => microvolunteering.fetch({ list: true, groupid: 1 }),
  },
  modconfigs: {
    fetchConfig: ({ modconfigs }) => modconfigs.fetchConfig({ id: 1, configuring: true }),
    addModConfig: ({ modconfigs }) => modconfigs.addModConfig({ name: 'A copy', id: 1 }),
    // The order goes over as a string that holds a JSON list, not as an array.
    patchConfig: ({ modconfigs }) => modconfigs.patchConfig({ id: 1, messageorder: '[2,1]' }),
    deleteConfig: ({ modconfigs }) => modconfigs.deleteConfig({ id: 5 }),
    fetchStdMsg: ({ modconfigs }) => modconfigs.fetchStdMsg(1),
    addStdMsg: ({ modconfigs }) => modconfigs.addStdMsg({ configid: 1, title: 'Thanks', action: 'Leave' }),
    patchStdMsg: ({ modconfigs }) => modconfigs.patchStdMsg({ id: 1, title: 'Welcome' }),
    deleteStdMsg: ({ modconfigs }) => modconfigs.deleteStdMsg({ id: 1, configid: 1 }),
  },
  news: {
    fetchFeed: ({ news }) => news.fetchFeed({ distance: 'nearby' }),
    fetch: ({ news }) => news.fetch({ id: 1, lovelist: true }),
    send: ({ news }) => news.send({ message: 'Hello', replyto: 1, threadhead: 1 }),
    edit: ({ news }) => news.edit(1, 'Hello again'),
    del: ({ news }) => news.del(1),
    love: ({ news }) => news.love(1),
    unlove: ({ news }) => news.unlove(1),
    unfollow: ({ news }) => news.unfollow(1),
    report: ({ news }) => news.report(1, 'Selling'),
    referto: ({ news }) => news.referto(1, 'Recived'),
    unhide: ({ news }) => news.unhide(1),
    seen: ({ news }) => news.seen(1),
    count: ({ news }) => news.count(),
  },
  noticeboard: {
    fetch: ({ noticeboard }) => noticeboard.fetch({ id: 1 }),
    add: ({ noticeboard }) => noticeboard.add({ lat: 52.5, lng: -1.5 }),
    save: ({ noticeboard }) => noticeboard.save({ id: 1, name: 'Library' }),
    action: ({ noticeboard }) => noticeboard.action({ id: 1, action: 'Refresh' }),
    del: ({ noticeboard }) => noticeboard.del(1),
  },
  notification: {
    list: ({ notification }) => notification.list({ limit: 5 }),
    count: ({ notification }) => notification.count(),
    // The id comes from the newest notification, so the admin needs at least one in a fresh
    // network; with an empty list, `[0]!.id` would throw before `seen` is called.
    seen: async ({ notification }) =>
      notification.seen((await notification.list({ limit: 1 })).notifications![0]!.id),
    allSeen: ({ notification }) => notification.allSeen(),
  },
  session: {
    fetch: ({ session }) => session.fetch({ components: ['me', 'groups', 'work'] }),
    save: ({ session }) => session.save({ displayname: 'Somebody' }),
    login: ({ session }) => session.login({ u: 5, k: 'sandbox' }),
    logout: ({ session }) => session.logout(),
    // This call is meant to be refused. It is listed in `REFUSED`, so its `ret` has to be above 0
    // where that of the others may not be.
    forget: ({ session }) => session.forget(),
    related: ({ session }) => session.related([1, 5]),
    lostPassword: ({ session }) => session.lostPassword('member@sandbox.test'),
    unsubscribe: ({ session }) => session.unsubscribe('member@sandbox.test'),
  },
  shortlinks: {
    fetch: ({ shortlinks }) => shortlinks.fetch({ groupid: 1 }),
    add: ({ shortlinks }) => shortlinks.add({ groupid: 1, name: 'new' }),
  },
  socialactions: {
    fetch: ({ socialactions }) => socialactions.fetch({ reviewed: 0 }),
    share: ({ socialactions }) => socialactions.share({ id: 1, uid: 1 }),
    hide: ({ socialactions }) => socialactions.hide({ id: 1, uid: 3 }),
    sharePopularPost: ({ socialactions }) => socialactions.sharePopularPost({ groupid: 1, msgid: 144 }),
    hidePopularPost: ({ socialactions }) => socialactions.hidePopularPost({ groupid: 2, msgid: 142 }),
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
  stories: {
    fetch: ({ stories }) => stories.fetch({ newsletter: true }),
    add: ({ stories }) => stories.add({ headline: 'A sofa', story: 'Thank you!', photo: null, public: 1 }),
    love: ({ stories }) => stories.love(1),
    unlove: ({ stories }) => stories.unlove(1),
    useForPublicity: ({ stories }) => stories.useForPublicity(11),
    dontUseForPublicity: ({ stories }) => stories.dontUseForPublicity(12),
    useForNewsletter: ({ stories }) => stories.useForNewsletter(4),
    dontUseForNewsletter: ({ stories }) => stories.dontUseForNewsletter(5),
  },
  team: {
    fetch: ({ team }) => team.fetch({ name: 'Volunteers' }),
    add: ({ team }) => team.add(1, 5),
    remove: ({ team }) => team.remove(1, 9),
  },
  tryst: {
    fetch: ({ tryst }) => tryst.fetch(),
    add: arrange,
    // Moves the meeting that `arrange` made for 1 January 2030 by one day, so the edit really
    // changes something.
    edit: async (api) => api.tryst.edit({ id: await arrange(api), arrangedfor: '2030-01-02T10:00:00Z' }),
    confirm: async (api) => api.tryst.confirm(await arrange(api)),
    decline: async (api) => api.tryst.decline(await arrange(api)),
    delete: async (api) => api.tryst.delete(await arrange(api)),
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
  usersearch: {
    list: ({ usersearch }) => usersearch.list(),
    // Ignores the admin's clients it is given and takes the member's, on whose behalf search 1 is
    // deleted. They are asked for inside the call, after the restart, and so belong to the current
    // network.
    del: async () => (await clientsOf('member')).usersearch.del(1),
  },

  visualise: {
    fetch: ({ visualise }) => visualise.fetch({ swlat: 50, swlng: -5, nelat: 55, nelng: 0 }),
  },
  volunteering: {
    fetch: ({ volunteering }) => volunteering.fetch({ id: 1 }),
    add: ({ volunteering }) => volunteering.add({ title: 'Paint the hall' }),
    save: ({ volunteering }) => volunteering.save({ id: 11, pending: false }),
    del: ({ volunteering }) => volunteering.del(11),
    addGroup: ({ volunteering }) => volunteering.addGroup(11, 2),
    removeGroup: ({ volunteering }) => volunteering.removeGroup(11, 1),
    setPhoto: ({ volunteering }) => volunteering.setPhoto(11, 1),
    addDate: ({ volunteering }) => volunteering.addDate(11, { start: TEN, end: NOON }),
    removeDate: ({ volunteering }) => volunteering.removeDate(11, 4),
    renew: ({ volunteering }) => volunteering.renew(4),
    expire: ({ volunteering }) => volunteering.expire(3),
  },
}

// POST /session answers a refusal as a result, not as a failure.
const REFUSED = ['session.forget']

/**
 * Raw answers as text, in the order they came. One call may leave several, for instance when it
 * opens a chat before it writes. Each test empties the list again.
 */
const bodies: string[] = []

beforeAll(async () => {
  await startSandbox()
  // The comma expression stores the body and then gives it on unchanged, so the transforms that
  // follow work as they did before.
  const keepBody = (body: string) => (bodies.push(body), body)
  // `keepBody` has to come first, since the default transform parses the JSON and the text would
  // be gone. The default may be one function or a list, and `[...].flat()` makes a list of either.
  // An instance from `axios.create` copies the defaults when it is made, so this must run before
  // such an instance exists.
  axios.defaults.transformResponse = [keepBody, ...[axios.defaults.transformResponse!].flat()]
})
afterAll(stopSandbox)

// These go back to the server as they came.
const isOpaque = (field: string) => field === 'context' || field === 'persistent'

/** An answer as the app reads it, when the server gives each number and flag in another form. */
const readAs = (form: (value: number) => unknown, body: string) =>
  readAnswer(
    JSON.parse(body, (field, value) => {
      // A reviver that returns `undefined` removes the field. Both readings lose it, so its
      // changed contents can't make them differ.
      if (isOpaque(field)) return undefined
      // Flags become numbers first and then take the form: `{"id":7,"held":true}` is read as "7"
      // and "1" with `String`, as 7 and 1 with `Number`. Strings and `null` stay as they are.
      // `readAnswer` has to bring both to the same result.
      return typeof value === 'number' || typeof value === 'boolean' ? form(Number(value)) : value
    }),
  )

describe.each(Object.entries(calls))('%s', (client, methods) => {
  // The clients' records have different keys, and the cast gives them one common type to loop
  // over. The two `%s` put the client's and the method's name into the titles.
  it.each(Object.entries(methods as Record<string, Call>))('%s', async (method, call) => {
    // Restarted before each call, not once per client, because many entries delete or settle a
    // record that the next one uses again. It also has to come before `clientsOf`, so that the
    // clients belong to the new network.
    restartNetwork(0)
    const answer = (await call(await clientsOf('admin'))) as { ret?: number } | undefined
    // A refusal that arrives as a rejected promise already fails the test at the `await`. This
    // line catches one that arrives as a result: a `ret` of 0 gives `false` and fits names outside
    // `REFUSED`, while anything above 0 fits the names in it. Answers without a numeric `ret` pass
    // by.
    if (typeof answer?.ret === 'number') expect(answer.ret > 0).toBe(REFUSED.includes(`${client}.${method}`))
    // `splice(0)` takes out all the bodies and leaves the list empty for the next test. The bodies
    // of any requests made while preparing the call are compared too.
    for (const body of bodies.splice(0)) expect(readAs(String, body)).toEqual(readAs(Number, body))
  })
})
