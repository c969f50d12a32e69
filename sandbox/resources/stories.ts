/*
 * Stores members' stories and decides who sees them at which stage. A new story waits for a
 * moderator of its group; once it is reviewed and public, everybody can read it, and it waits for
 * the newsletter until `newsletterreviewed` is set. `isOut` and `waitsForNewsletter` define these
 * stages for the lists and the work counts. `listed` chooses the stories of a list, `find` guards
 * each request for a single one, and both kinds of answer pass through `storyRecord`.
 */
import type { Story } from '../../src/records/story'
import { groups, memberships, moderatedListOf, moderates, mustHave, mustModerate } from '../data/groups'
import { ago, now, Table } from '../data/network'
import { absolute, people } from '../data/people'
import { pictureOf } from '../data/postRecord'
import { photo, uploaded } from '../data/posts'
import { deny, open, refuse, resource, type Call } from '../server/server'
import { countQueue, countWork } from '../data/work'
import { authorities } from './authority'

export interface StoredStory extends Omit<Story, 'likes' | 'liked' | 'groupname' | 'user' | 'url'> {
  userid: number
  groupid: number
  /** The members who love it. */
  lovedby: number[]
}

/**
 * The id also sets the date: story 1 is 39 days old and story 13 is 27, so a higher id means a
 * newer story. `more` comes last to override the defaults.
 */
const story = (
  id: number,
  userid: number,
  groupid: number,
  headline: string,
  text: string,
  more: Partial<StoredStory> = {},
): StoredStory => ({
  id,
  userid,
  groupid,
  headline,
  story: text,
  photo: null,
  date: ago({ days: 40 - id }),
  public: 1,
  reviewed: 1,
  newsletter: 0,
  newsletterreviewed: 1,
  lovedby: [],
  ...more,
})

const GONE = 99

export const stories = new Table<StoredStory>(() => [
  story(1, 9, 1, 'A piano for the school', 'Eight of us carried it up the hill.\nNow they have a choir.', {
    photo: photo(1201, 'Piano in a classroom'),
    newsletter: 1,
    lovedby: [5, 10, 11],
  }),
  story(2, 25, 1, 'My "new" kitchen', 'Every cupboard came from a different street.', { newsletter: 1 }),
  story(3, 10, 2, 'Grandad’s tools live on', 'They went to a girl who builds go-karts.', { lovedby: [9] }),
  // These wait for those who make the newsletter.
  story(4, 26, 1, 'Forty jam jars', 'One week later there was jam on the doorstep.', {
    newsletterreviewed: 0,
  }),
  story(5, 27, 2, 'A desk for two', 'We shared it first, and then a flat.', { newsletterreviewed: 0 }),
  // And these for their moderators.
  story(11, 9, 1, 'A pram with a history', 'Ours was its sixth baby.', {
    reviewed: 0,
    newsletterreviewed: 0,
    photo: photo(1202, 'Old pram'),
  }),
  story(12, 28, 1, 'Only for you', 'After my divorce I had nothing. You know who helped. Thank you.', {
    reviewed: 0,
    newsletterreviewed: 0,
    public: 0,
  }),
  story(13, GONE, 2, 'Goodbye', 'I am moving away, and all my plants have found a home.', {
    reviewed: 0,
    newsletterreviewed: 0,
  }),
])

const isOut = (one: StoredStory) => !!one.reviewed && !!one.public
const waitsForNewsletter = (one: StoredStory) => isOut(one) && !one.newsletterreviewed

countQueue('stories', () => stories.where(({ reviewed }) => !reviewed))
countWork('newsletterstories', (me) =>
  me.permissions?.includes('Newsletter') ? stories.where(waitsForNewsletter).length : 0,
)

/**
 * `lovedby` stays out of the record: readers learn how many love the story and whether they do,
 * but not who the others are.
 */
export function storyRecord({ userid, lovedby, ...stored }: StoredStory, call: Call): Story {
  const { origin, visitor } = call
  const author = people.get(userid)
  const turl = absolute(author?.profile?.turl, origin)
  // Only moderators of the story's group and holders of the `Newsletter` permission are told who
  // the author is. Visitors who haven't signed in never are.
  const reviews =
    visitor && (moderates(visitor, stored.groupid) || visitor.permissions?.includes('Newsletter'))
  return {
    ...stored,
    photo: stored.photo && pictureOf(stored.photo, origin),
    likes: lovedby.length,
    liked: !!visitor && lovedby.includes(visitor.id),
    groupname: groups.get(stored.groupid)?.namedisplay,
    user: author && reviews ? { id: userid, email: author.email, profile: { turl } } : undefined,
    url: `${origin}/story/${stored.id}`,
  }
}

/** The stories that a list is about. */
function listed(call: Call): StoredStory[] {
  // The value isn't used: the parameter itself asks for stories that are still to be reviewed, in
  // the groups that `moderatedListOf` admits.
  if (call.has('reviewed')) {
    const isAsked = moderatedListOf(call)
    return stories.where(({ reviewed, groupid }) => !reviewed && isAsked(groupid))
  }
  // `newsletter` asks for stories that still wait for a decision, while `reviewnewsletter` below
  // asks for those marked for the newsletter.
  if (call.flag('newsletter')) {
    mustHave(call.me, 'Newsletter')
    return stories.where(waitsForNewsletter)
  }
  const out = stories.where(isOut)
  if (call.flag('reviewnewsletter')) return out.filter(({ newsletter }) => newsletter)
  if (call.has('authorityid')) {
    const { shares } = authorities.get(call.number('authorityid')) ?? refuse('No such authority')
    return out.filter(({ groupid }) => shares.some(([id]) => id === groupid))
  }
  const asked = call.optionalNumber('groupid')
  return out.filter(({ groupid }) => !asked || groupid === asked)
}

/**
 * A story that isn't out can be read by its author and the moderators of its group. POST and PATCH
 * come through here too, so nobody can love or change a story that they may not read.
 */
function find(call: Call) {
  const found = stories.get(call.number('id')) ?? refuse("This story isn't there any more.")
  const { visitor } = call
  const mayRead =
    isOut(found) || (visitor && (visitor.id === found.userid || moderates(visitor, found.groupid)))
  return mayRead ? found : deny()
}

resource('/stories', {
  GET: open((call) => {
    if (call.has('id')) return { story: storyRecord(find(call), call) }
    const found = listed(call).sort((a, b) => b.date.localeCompare(a.date))
    // Without a limit, `slice` has no end and keeps the whole list.
    return { stories: found.slice(0, call.optionalNumber('limit')).map((one) => storyRecord(one, call)) }
  }),

  PUT: (call) => {
    const { me } = call
    // The story of a member without a group belongs to the whole network.
    const { groupid } = memberships.find(({ userid }) => userid === me.id) ?? { groupid: 0 }
    const photoid = call.optionalNumber('photo')
    const told = { headline: call.text('headline'), story: call.text('story') }
    const { id } = stories.add({
      ...told,
      userid: me.id,
      groupid,
      date: now(),
      lovedby: [],
      photo: photoid ? uploaded(photoid) : null,
      public: call.flag('public') ? 1 : 0,
      reviewed: 0,
      newsletter: 0,
      newsletterreviewed: 0,
    })
    return { id }
  },

  POST: (call) => {
    const found = find(call)
    const action = call.text('action')
    if (action !== 'Like' && action !== 'Unlike') refuse('Unknown action')
    // Taking the member out first keeps them in `lovedby` once at most, however often they like
    // the story.
    const others = found.lovedby.filter((userid) => userid !== call.me.id)
    found.lovedby = action === 'Like' ? [...others, call.me.id] : others
  },

  PATCH: (call) => {
    const found = find(call)
    // One request changes either the newsletter's marks or the moderators', never both, and each
    // pair needs its own permission.
    if (call.has('newsletterreviewed')) {
      mustHave(call.me, 'Newsletter')
      Object.assign(found, call.pick('newsletterreviewed', 'newsletter'))
    } else {
      mustModerate(call.me, found.groupid)
      Object.assign(found, call.pick('reviewed', 'public'))
    }
  },
})
