/*
 * Serves two reads for visitors: the latest approved posts, and a small built-in set of completed
 * gifts for a map. The first is worked out from the posts and groups at each request. The second
 * builds its items per call, because picture addresses depend on the caller's origin, then narrows
 * them to the asked box and pages them.
 */
import type { GivenItem, RecentPost } from '../../src/records/activity'
import { isInBox } from '../../src/utils/areas'
import { groups } from '../data/groups'
import { absolute, people } from '../data/people'
import { photo, posts } from '../data/posts'
import { open, resource, type Call } from '../server/server'

const LATEST = 20

resource('/activity', {
  GET: open(() => {
    // A post counts once, with its first approved entry, even if it was approved in several
    // groups; one without such an entry drops out in the flatMap. Sorting comes before the cut, or
    // the 20 would not be the latest.
    const live = posts
      .where(({ deleted, isdraft }) => !deleted && !isdraft)
      .flatMap(({ id, subject, entries }) =>
        entries
          .filter(({ collection }) => collection === 'Approved')
          .slice(0, 1)
          .map(({ groupid, arrival }) => ({ id, subject, arrival, groupid })),
      )
      .sort((a, b) => b.arrival.localeCompare(a.arrival))
      .slice(0, LATEST)
    const activities: RecentPost[] = live.map(({ groupid, ...message }) => {
      // The groupid was taken out of the message for this lookup, so an approved entry has to name
      // an existing group.
      const { lat, lng, namedisplay } = groups.get(groupid)!
      return { id: message.id, message, group: { lat, lng, namedisplay } }
    })
    return { activities }
  }),
})

/**
 * Somebody without a profile still gets an id here, with whatever absolute makes of a missing url.
 */
const faceOf = (id: number, { origin }: Call) => ({
  id,
  icon: absolute(people.get(id)?.profile?.url, origin),
})

/** Two items that were given away; the other repliers live near, except for one. */
const givenItems = (call: Call): GivenItem[] => [
  {
    id: 2,
    msgid: 149,
    attachment: { thumb: absolute(photo(0, 'Ironing board').path, call.origin)! },
    from: faceOf(29, call),
    fromlat: 53.8,
    fromlng: -2.1,
    to: faceOf(9, call),
    tolat: 53.84,
    tolng: -2.05,
    touser: 9,
    others: [
      { ...faceOf(10, call), lat: 53.78, lng: -2.14 },
      { ...faceOf(25, call), lat: 54.3, lng: -2.4 },
    ],
  },
  {
    id: 1,
    msgid: 150,
    attachment: { thumb: absolute(photo(0, 'Roof rack').path, call.origin)! },
    from: faceOf(30, call),
    fromlat: 54,
    fromlng: -2.3,
    to: faceOf(5, call),
    tolat: 54.03,
    tolng: -2.26,
    touser: 5,
    others: [],
  },
]

resource('/visualise', {
  GET: open((call) => {
    const box = call.box()
    // The giver's place decides, so an item stays on the map when its recipient lives outside the
    // box.
    const found = givenItems(call).filter(({ fromlat, fromlng }) =>
      isInBox({ lat: fromlat, lng: fromlng }, box),
    )
    const { entries, context } = call.page(found)
    return { list: entries, context }
  }),
})
