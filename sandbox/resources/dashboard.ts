/*
 * Computes the figures of a dashboard, each by a component that has the name of its field in the
 * answer. A request is first turned into a Question with its groups and period, which is handed to
 * each component asked for. Some components name people or show the volunteers' forum and are
 * offered to volunteers only; the others work on series of numbers and are open to visitors. A
 * request for the heatmap takes a path of its own and needs no period.
 */
import type { Dashboard, HeatPoint } from '../../src/records/statistics'
import { asText, asTexts, byMonth, chance, series, total, type Period } from '../data/figures'
import { groups, isActive, isVolunteer, memberships } from '../data/groups'
import { ago, generate, now } from '../data/network'
import { absolute, people } from '../data/people'
import { posts } from '../data/posts'
import { TOWNS } from '../data/towns'
import { open, refuse, resource, type Call } from '../server/server'

/**
 * What a component needs to know: the groups and the period are worked out once per request and
 * shared by all components.
 */
interface Question {
  call: Call
  groupids: number[]
  period: Period
}

const LONGEST_LIST = 12

/**
 * The slug joins words with dashes, so 'Is a kayak too big?' ends up as 'is-a-kayak-too-big-'. The
 * braces around size have no dollar sign and stay in the text as a placeholder.
 */
const topic = (id: number, name: string, topic_title: string, raw: string) => ({
  id,
  name,
  topic_title,
  raw,
  topic_id: 500 + id,
  post_number: id,
  topic_slug: topic_title.toLowerCase().replace(/\W+/g, '-'),
  avatar_template: `/pictures/face/${id}.png?size={size}`,
  updated_at: ago({ hours: 3 * id }),
})

/**
 * A function and not a constant, so that the times are counted back from the request and don't age
 * with the running sandbox.
 */
const latestPosts = () => [
  topic(1, 'Sunita', 'Posts with several items', 'Do you split them?\nWe leave them as they are.'),
  topic(2, 'Bashir', 'Holiday cover', '[quote="Adam, post:1"]Who can help in August?[/quote] I can.'),
  topic(3, 'Adam', 'New leaflets', '![image|690x388](upload://leaflet.png) Ready to print & share.'),
  topic(4, 'Morwenna', 'Swap days', 'How we organise ours, step by step. '.repeat(8)),
  topic(5, 'Carys', 'Is a kayak too big?', 'Asking for > 1 friend.'),
  topic(6, 'Hugh', 'Hello', 'I am new here.'),
]

/** The entries with the highest counts, the highest first. */
const busiest = <Entry>(entries: Entry[], countOf: (entry: Entry) => number) =>
  entries.sort((a, b) => countOf(b) - countOf(a)).slice(0, LONGEST_LIST)

/**
 * The person must exist; callers sort out missing ones beforehand.
 */
function listed(id: number, { call }: Question) {
  const { displayname, profile, systemrole } = people.get(id)!
  return { id, displayname, systemrole, profile: { turl: absolute(profile?.turl, call.origin) } }
}

/**
 * The start belongs to the period and the end doesn't, so something on the border of two adjoining
 * periods counts once.
 */
const within = (time: string, { period }: Question) =>
  Date.parse(time) >= Date.parse(period.start) && Date.parse(time) < Date.parse(period.end)

/**
 * One and the same entry has to meet all conditions. A post that arrived in the period in one
 * group and was approved earlier in another counts for the first group only.
 */
const livePosts = (question: Question) =>
  posts.where(({ entries, deleted }) =>
    entries.some(
      ({ groupid, collection, arrival }) =>
        !deleted &&
        collection === 'Approved' &&
        question.groupids.includes(groupid) &&
        within(arrival, question),
    ),
  )

/**
 * Each member appears once, even with memberships in several of the groups. People who are gone
 * are left out, as listed would fail on them.
 */
const membersIn = ({ groupids }: Question, isMeant: (role: string) => boolean) => [
  ...new Set(
    memberships
      .where(({ groupid, role, userid }) => isMeant(role) && groupids.includes(groupid) && people.get(userid))
      .map(({ userid }) => userid),
  ),
]

/**
 * Ties each component's result to its field in Dashboard. As forAll is typed with what
 * forVolunteers leaves over, a new field without a component is a type error.
 */
type Components = { [name in keyof Dashboard]-?: (question: Question) => Dashboard[name] }

/** These name members, so they are for moderators. */
const forVolunteers = {
  // The sample forum has no site, so the sandbox serves its avatars.
  DiscourseTopics: ({ call }) =>
    JSON.stringify({
      latest_posts: latestPosts().map((post) => ({
        ...post,
        avatar_template: absolute(post.avatar_template, call.origin),
      })),
    }),

  PopularPosts: (question) =>
    busiest(
      livePosts(question).map(({ id, subject }) => {
        // The replies derive from the views: 45 views give 5 replies.
        const views = Math.round(80 * chance(id))
        return {
          id,
          subject,
          views,
          replies: Math.round(views / 9),
          url: `${question.call.origin}/message/${id}`,
        }
      }),
      ({ views }) => views,
    ).slice(0, 5),

  UsersPosting: (question) => {
    const counts = new Map<number, number>()
    for (const { fromuser } of livePosts(question)) {
      // Posts by people who are gone are skipped, because listed needs the person.
      if (people.get(fromuser)) counts.set(fromuser, (counts.get(fromuser) ?? 0) + 1)
    }
    return busiest([...counts], ([, count]) => count).map(([id, count]) => ({
      ...listed(id, question),
      posts: count,
    }))
  },

  UsersReplying: (question) => {
    // Called for the filter, the order and the answer, so it has to give the same figure for the
    // same id each time.
    const repliesOf = (id: number) => Math.round(20 * chance(id + 3))
    // The figure itself is the test, so members with 0 replies drop out.
    const members = membersIn(question, (role) => role === 'Member').filter(repliesOf)
    return busiest(members, repliesOf).map((id) => ({ ...listed(id, question), replies: repliesOf(id) }))
  },

  ModeratorsActive: (question) =>
    membersIn(question, (role) => role !== 'Member')
      .map((id) => ({ ...listed(id, question), lastactive: people.get(id)!.lastaccess ?? now() }))
      .sort((a, b) => b.lastactive.localeCompare(a.lastactive)),
} satisfies Partial<Components>

const forAll: Omit<Components, keyof typeof forVolunteers> = {
  RecentCounts: ({ groupids, period }) => {
    const newmessages = total(series('ApprovedMessageCount', groupids, period))
    // No series is read for new members; they are set at three for ten messages, so 200 messages
    // give 60.
    return { newmessages, newmembers: Math.round(newmessages * 0.3) }
  },

  MessageBreakdown: ({ groupids, period }) => {
    const count = total(series('ApprovedMessageCount', groupids, period))
    const Wanted = Math.round(count * 0.28)
    // The offers are the remainder and not rounded on their own, so both add up to the total: 101
    // messages give 28 and 73.
    return { Offer: asText(count - Wanted), Wanted: asText(Wanted) }
  },

  Happiness: ({ groupids, period }) => {
    const count = total(series('Outcomes', groupids, period))
    // The three shares make up 40 percent, so the counts stay well below the number of outcomes.
    return [
      { happiness: 'Happy', count: Math.round(count * 0.3) },
      { happiness: 'Fine', count: Math.round(count * 0.08) },
      { happiness: 'Unhappy', count: Math.round(count * 0.02) },
    ]
  },

  Outcomes: ({ call, groupids, period }) => {
    const figures = series('Outcomes', groupids, period)
    // With units the caller wants the series over time, otherwise totals by kind of outcome.
    if (call.has('units')) return figures
    // Offer and Wanted both take shares of the same total. With 200 outcomes, 150 offers are taken
    // and 50 wanted items received.
    const share = (part: number) => Math.round(total(figures) * part)
    return {
      Offer: [
        { outcome: 'Taken', count: share(0.75) },
        { outcome: 'Withdrawn', count: share(0.15) },
      ],
      Wanted: [
        { outcome: 'Received', count: share(0.25) },
        { outcome: 'Withdrawn', count: share(0.2) },
      ],
    }
  },

  OutcomesPerMonth: ({ groupids, period }) => byMonth(series('Outcomes', groupids, period)),
  Activity: ({ groupids, period }) => asTexts(series('Activity', groupids, period)),
  ActiveUsers: ({ groupids, period }) => series('ActiveUsers', groupids, period),
  ApprovedMemberCount: ({ groupids, period }) => asTexts(series('ApprovedMemberCount', groupids, period)),
  ApprovedMessageCount: ({ groupids, period }) => series('ApprovedMessageCount', groupids, period),
  Donations: ({ groupids, period }) => series('Donations', groupids, period),
  Replies: ({ groupids, period }) => series('Replies', groupids, period),
  Weight: ({ groupids, period }) => series('Weight', groupids, period),
}

/**
 * A single group goes first. Without allgroups the figures cover every group of the Trovana type;
 * with it, the caller's own groups.
 */
function groupsAsked(call: Call): number[] {
  const group = call.optionalNumber('group')
  if (group) return [groups.get(group)?.id ?? refuse('No such group')]
  if (!call.flag('allgroups')) return groups.where(({ type }) => type === 'Trovana').map(({ id }) => id)
  const mine = memberships.where(({ userid }) => userid === call.me.id)
  const moderated = mine.filter((one) => one.role !== 'Member' && isActive(one))
  // Somebody who actively moderates gets those groups and not the ones where they are a plain
  // member. Others get all their memberships, and an empty list if they have none.
  return (moderated.length ? moderated : mine).map(({ groupid }) => groupid)
}

/** From 0 to 1. A few parts of the country are far busier than the rest. */
const busyness = (lat: number, lng: number) => chance(Math.round(lat * 1.5) * 31 + Math.round(lng)) ** 6

/**
 * Shifts a point by at most an eighth of a degree each way: a chance of 0.9 moves it by 0.1. The
 * three seeds differ so that latitude, longitude and count vary independently, and the count is at
 * least 1.
 */
const around = (lat: number, lng: number, seed: number): HeatPoint => ({
  lat: lat + (chance(seed) - 0.5) / 4,
  lng: lng + (chance(seed + 0.5) - 0.5) / 4,
  count: 1 + Math.round(400 * chance(seed + 0.7) * busyness(lat, lng)),
})

/**
 * Lays three layers over each other: a fixed 25 at the first six groups, every fifth town with 1
 * to 37, and 300 points scattered around the groups. Here n counts the towns left after the
 * filter.
 */
function heatmap(): HeatPoint[] {
  const places = groups.where(({ lat, type }) => lat && type === 'Trovana')
  return [
    ...places.slice(0, 6).map(({ lat, lng }) => ({ lat, lng, count: 25 })),
    ...TOWNS.filter((_, n) => n % 5 === 0).map(({ lat, lng }, n) => ({ lat, lng, count: 1 + (n % 7) ** 2 })),
    ...generate(300, (id, n) => {
      // The index wraps round, so the points spread evenly over the groups; this needs at least
      // one group with a place.
      const { lat, lng } = places[n % places.length]!
      return around(lat, lng, id)
    }),
  ]
}

resource('/dashboard', {
  GET: open((call) => {
    if (call.flag('heatmap')) return { heatmap: heatmap() }
    const { visitor } = call
    // For a visitor who isn't a volunteer the second spread adds nothing, so those components
    // don't exist for the rest of the request.
    const components: Partial<Components> = {
      ...forAll,
      ...(visitor && isVolunteer(visitor) && forVolunteers),
    }
    const period = { start: call.text('start'), end: call.text('end') }
    const question = { call, groupids: groupsAsked(call), period }
    // Names without a component are dropped without an error, so a visitor who asks for
    // UsersPosting gets the other figures and no such field.
    const names = call.list<keyof Dashboard>('components').filter((name) => components[name])
    return { dashboard: Object.fromEntries(names.map((name) => [name, components[name]!(question)])) }
  }),
})
