/*
 * Registers '/messages', whose GET answers in one of three ways. A subaction found in `maps` gives
 * every matching live post as a small map record, without paging; any other subaction is looked up
 * in `searches`; and no subaction gives a plain listing. Apart from postsBy, the branches gather
 * their posts through postsOn, which pairs each post with an arrival time. For listings and
 * searches that time leads both the sort order and the page cursor, and postRecord shapes the
 * posts only after the page has been cut.
 */
import type { Time } from '../../src/records/common'
import type { MapMessage } from '../../src/records/message'
import type { PostCollection, PostType } from '../../src/records/post'
import { isInBox } from '../../src/utils/areas'
import { isSupport, membershipOf, moderatedBy, moderatedListOf } from '../data/groups'
import { reaches, travelAreas } from '../data/isochrones'
import { people } from '../data/people'
import { entriesFor, postRecord } from '../data/postRecord'
import { daysSince, needsReview, posts, type Post } from '../data/posts'
import { idKey, open, refuse, resource, type Call } from '../server/server'

/**
 * The same post can carry a different time in another request, because the time depends on which
 * of its entries fits the communities and collections asked for.
 */
interface Listed {
  post: Post
  /** Its place in the list. */
  time: Time
}

type Choice = (groupid: number) => boolean

/** The communities whose live posts somebody sees: the one asked for, or their own, or all for a visitor. */
function communitiesFor(call: Call): Choice {
  const asked = call.optionalNumber('groupid')
  const { visitor } = call
  // Zero and negative numbers name no community. Zero then counts as not asked, while a negative
  // number still counts as asked and so leads a signed-in person to moderatedListOf below, even
  // one who moderates nothing.
  if (asked && asked > 0) return (groupid) => groupid === asked
  if (!visitor) return () => true
  return moderatedBy(visitor).length || asked
    ? moderatedListOf(call)
    : (groupid) => !!membershipOf(visitor.id, groupid)
}

/** The posts on some communities, each with its arrival on the first of them. */
const postsOn = (isChosen: Choice, collections: PostCollection[]): Listed[] =>
  posts
    .where(({ deleted, isdraft }) => !deleted && !isdraft)
    .flatMap((post) => {
      // The first entry that fits both tests decides, so a post on several chosen communities is
      // listed once. A post without such an entry becomes an empty array, which flatMap drops.
      const entry = post.entries.find(
        ({ groupid, collection }) => collections.includes(collection) && isChosen(groupid),
      )
      return entry ? { post, time: entry.arrival } : []
    })

/** What somebody has posted, as far as the asker may know it. */
function postsBy(call: Call): Listed[] {
  const fromuser = call.number('fromuser')
  // Without an age the limit is Infinity, so the comparison below lets posts of any age through.
  const age = call.optionalNumber('age') ?? Infinity
  // People get their own posts back even when entriesFor gives nothing for them; posts by others
  // need at least one entry. `>` binds tighter than `===`, so the flag is compared with "has
  // outcomes": true keeps posts with outcomes, false keeps those without, and leaving it out keeps
  // both. A post without entries takes its own date as its time.
  return posts
    .where((post) => post.fromuser === fromuser && !post.deleted && daysSince(post.date) <= age)
    .filter((post) => post.fromuser === call.visitor?.id || entriesFor(post, call.visitor).length)
    .filter(({ outcomes }) => !call.has('hasoutcome') || call.flag('hasoutcome') === outcomes.length > 0)
    .map((post) => ({ post, time: post.entries[0]?.arrival ?? post.date }))
}

function listed(call: Call): Listed[] {
  const collection = call.optionalText('collection') ?? 'Approved'
  // A poster takes precedence, so `collection` has no effect once `fromuser` is given.
  if (call.has('fromuser')) return postsBy(call)
  if (collection === 'Approved') return postsOn(communitiesFor(call), ['Approved'])
  if (collection === 'Pending') return postsOn(moderatedListOf(call), ['Pending'])
  // From here on the collection can only be 'Edit', which relies on refuse not returning. It is no
  // stored collection but the live and pending posts for which needsReview holds.
  if (collection !== 'Edit') refuse('Unknown collection')
  return postsOn(moderatedListOf(call), ['Approved', 'Pending']).filter(({ post }) => needsReview(post))
}

/**
 * Ignores case. A missing text never matches, while empty words match any text that is present.
 */
const contains = (text: string | null | undefined, words: string) =>
  !!text?.toLowerCase().includes(words.toLowerCase())

/** Without a community, Support searches the whole network and a moderator their own communities. */
function searchablePosts(call: Call) {
  // A groupid of 0 counts as none here. Rejected posts can be found by searching, although the
  // plain listing offers no way to ask for them.
  const everywhere = isSupport(call.me) && !call.optionalNumber('groupid')
  return postsOn(everywhere ? () => true : moderatedListOf(call), ['Pending', 'Approved', 'Rejected'])
}

/**
 * Keyed by subaction. An id has to equal the words completely, so '12' finds post 12 but not post
 * 120, whereas subjects and bodies match on any part.
 */
const searches: Record<string, (call: Call, words: string) => Listed[]> = {
  searchall: (call, words) =>
    searchablePosts(call).filter(
      ({ post }) =>
        contains(post.subject, words) || contains(post.textbody, words) || String(post.id) === words,
    ),
  searchmemb: (call, words) =>
    searchablePosts(call).filter(({ post }) => {
      // The poster may be unknown; the post can then still be found by the number of its poster.
      const poster = people.get(post.fromuser)
      return (
        String(post.fromuser) === words ||
        contains(poster?.displayname, words) ||
        poster?.emails?.some(({ email }) => contains(email, words))
      )
    }),
}

/**
 * The box is read once, when the test is built, and not again for each post.
 */
function inBounds(call: Call) {
  const box = call.box()
  return (message: MapMessage) => isInBox(message, box)
}

const inMyGroups = (call: Call) => (message: MapMessage) => !!membershipOf(call.me.id, message.groupid)

/**
 * Each entry reads what it needs from the call once and returns the test that mapped then applies
 * to each map record.
 */
const maps: Record<string, (call: Call) => (message: MapMessage) => boolean> = {
  inbounds: inBounds,
  isochrones: (call) => {
    // Somebody without travel areas gets an empty map, since `some` is false for an empty list.
    const areas = travelAreas.where(({ userid }) => userid === call.me.id)
    return (message) => areas.some((area) => reaches(area, message))
  },
  mygroups: inMyGroups,
  searchmess: (call) => {
    // The flag for one's own groups goes before the box, and with neither of them the search
    // covers every place.
    if (call.flag('searchmygroups')) return inMyGroups(call)
    return call.has('swlat') ? inBounds(call) : () => true
  },
}

/** The live posts that have a location, with only the fields that a map needs. */
function mapped(call: Call): MapMessage[] {
  const groupid = call.optionalNumber('groupid')
  const words = call.optionalText('search')
  const type = call.optionalText('messagetype') ?? 'All'
  // An unknown subaction is refused before any post is looked at.
  const isThere = (maps[call.text('subaction')] ?? refuse('Unknown subaction'))(call)
  // The place test comes after the mapping because it works on the finished record, including its
  // groupid. That groupid is recovered by finding the entry whose arrival equals the time chosen
  // by postsOn. Posts with any outcome except 'Withdrawn' stay on the map and are marked
  // successful.
  return postsOn((id) => !groupid || id === groupid, ['Approved'])
    .filter(({ post }) => post.lat && !post.outcomes.some(({ outcome }) => outcome === 'Withdrawn'))
    .filter(({ post }) => (type === 'All' || post.type === type) && (!words || contains(post.subject, words)))
    .map(({ post, time }) => ({
      id: post.id,
      groupid: post.entries.find(({ arrival }) => arrival === time)!.groupid,
      type: post.type,
      lat: post.lat!,
      lng: post.lng!,
      arrival: time,
      successful: post.outcomes.length > 0,
      promised: post.promises.length > 0,
      ...(words && { matchedon: { word: words } }),
    }))
    .filter(isThere)
    .sort((a, b) => (a.arrival < b.arrival ? 1 : -1))
}

resource('/messages', {
  GET: open((call) => {
    const subaction = call.optionalText('subaction')
    // The maps are tried first, so what is left for `searches` is a subaction that `maps` does not
    // have.
    if (subaction && subaction in maps) return { messages: mapped(call) }

    const words = call.optionalText('search') ?? ''
    const types = call.list<PostType>('types')
    const found = subaction ? (searches[subaction] ?? refuse('Unknown subaction'))(call, words) : listed(call)
    // The id follows the time so that two posts with the same arrival still have different keys.
    // Sorting and paging have to use this same key, or a page could repeat or skip posts.
    const keyOf = ({ post, time }: Listed) => `${time} ${idKey(post.id)}`
    // An empty list of types lets all types through. The larger key comes first, which puts the
    // latest arrival at the top.
    const sorted = found
      .filter(({ post }) => !types.length || types.includes(post.type))
      .sort((a, b) => (keyOf(a) < keyOf(b) ? 1 : -1))
    const { entries, context } = call.pageAfter(sorted, keyOf)
    return {
      messages: entries.map(({ post }) => ({
        ...postRecord(post, call, call.flag('summary')),
        ...(subaction === 'searchall' && { matchedon: { word: words } }),
      })),
      context,
    }
  }),
})
