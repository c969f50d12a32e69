/*
 * Offers posts that moderators can share on the Facebook pages of their groups, and takes them
 * away once they are shared or hidden. An action names in `uids` the pages on which it still
 * waits, and POST removes one page at a time; a popular post belongs to one group and is deleted
 * as a whole. Sharing and hiding have the same effect on the tables, and nothing is published.
 */
import type { PopularPost, SocialAction } from '../../src/records/publicity'
import { groups, isActive, memberships, moderatedListOf, mustModerate, mustVolunteer } from '../data/groups'
import { ago, Table } from '../data/network'
import type { Person } from '../data/people'
import { refuse, resource } from '../server/server'
import { countQueue, countWork } from '../data/work'

const embedded = (text: string) =>
  `<iframe title="Post" width="500" height="160" srcdoc="&lt;p style='font-family: sans-serif'&gt;${text}&lt;/p&gt;"></iframe>`

type Action = Omit<SocialAction, 'uids'> & { uids: string[] }

// The first can be shared on two groups' pages, the last on none that a sample account moderates.
const actions = new Table<Action>(() => [
  { id: 1, date: ago({ hours: 5 }), uids: ['1', '3'], iframe: embedded('Ten things to pass on in spring') },
  { id: 2, date: ago({ days: 1 }), uids: ['1'], iframe: embedded('How one sofa found five homes') },
  { id: 3, date: ago({ days: 2 }), uids: ['77'], iframe: embedded('Meet us in Elsewhere') },
])

const popular = new Table<PopularPost>(() => [
  { id: 1, date: ago({ hours: 8 }), msgid: 144, groupid: 1 },
  { id: 2, date: ago({ hours: 8 }), msgid: 142, groupid: 2 },
  // This post is gone.
  { id: 3, date: ago({ hours: 9 }), msgid: 999, groupid: 1 },
])

/** The pages of the groups on which somebody is an active moderator. */
const pagesOf = (me: Person) =>
  memberships
    .where((one) => one.userid === me.id && one.role !== 'Member' && isActive(one))
    .flatMap(({ groupid }) => groups.get(groupid)!.facebook ?? [])
    .map(({ uid }) => String(uid))

// An action counts once even if it waits on several of the member's pages. `pagesOf` turns its ids
// into strings because `uids` holds strings, and `includes` would not match a number.
countWork('socialactions', (me) => {
  const mine = pagesOf(me)
  return actions.where(({ uids }) => uids.some((uid) => mine.includes(uid))).length
})
countQueue('popularposts', () => popular.all())

resource('/socialactions', {
  GET: (call) => {
    const isMine = moderatedListOf(call)
    return {
      socialactions: actions.where(({ uids }) => uids.length),
      popularposts: popular.where(({ groupid }) => isMine(groupid)),
    }
  },

  POST: (call) => {
    const action = call.text('action')
    if (action === 'DoPopular' || action === 'HidePopular') {
      const [groupid, msgid] = [call.number('groupid'), call.number('msgid')]
      mustModerate(call.me, groupid)
      const post = popular.find((one) => one.groupid === groupid && one.msgid === msgid)
      popular.delete((post ?? refuse('No such post')).id)
      return
    }
    if (action !== 'Do' && action !== 'Hide') refuse('Unknown action')
    mustVolunteer(call.me)
    const item = actions.get(call.number('id')) ?? refuse('No such item')
    const page = call.text('uid')
    // The request names a page, not a group, so the group that owns it must be found before the
    // right to moderate it can be checked.
    const owner = groups.find(({ facebook }) => facebook?.some(({ uid }) => String(uid) === page))
    mustModerate(call.me, (owner ?? refuse('No such page')).id)
    // The action stays for the other pages: `['1', '3']` becomes `['3']` after page 1.
    item.uids = item.uids.filter((uid) => uid !== page)
  },
})
