/*
 * Registers '/microvolunteering', which hands out small tasks and keeps the answers to them. A
 * plain GET gives the visitor the next task, found by counting that person's rows in `given`; POST
 * adds a row to `answers`; and GET with `list` shows moderators what the members of a group have
 * answered. The stored answers hold only ids, and record looks up the person, post, photo and
 * search terms when they are shown.
 */
import type { MicroVolunteering, PostProblem, Task } from '../../src/records/microvolunteering'
import { memberships, mustModerate } from '../data/groups'
import { ago, now, Table } from '../data/network'
import { absolute, people } from '../data/people'
import { photo, posts } from '../data/posts'
import { open, refuse, resource, type Call } from '../server/server'

/** Once for each person: the four kinds in turn, and then nothing more. */
const tasks = ({ origin }: Call): Task[] => [
  { type: 'CheckMessage', msgid: 144 },
  {
    type: 'PhotoRotate',
    photos: ['Tent', 'Wall mirror', 'Sofa bed'].map((name, n) => ({
      id: 1021 + n,
      path: absolute(photo(0, name).path, origin)!,
    })),
  },
  { type: 'SearchTerm', terms: TERMS.map((term, n) => ({ id: n + 1, term })) },
  { type: 'Facebook', facebook: { id: 1, postid: '4001_5001' } },
]

/**
 * The id of a term is its position counted from 1, so 'settee' is 2 and record reads TERMS[2 - 1].
 * Stored answers hold these ids, so reordering the list would change what they mean.
 */
const TERMS = ['sofa', 'settee', 'bike', 'lawnmower', 'kettle']

/**
 * One row for each task handed out. Which task it was is not kept, because the number of rows is
 * enough to find the next one.
 */
interface Given {
  id: number
  userid: number
}

const given = new Table<Given>(() => [])

/**
 * Holds ids where MicroVolunteering has whole records. Terms are a pair of ids that count from 1.
 */
interface Answer extends Omit<MicroVolunteering, 'user' | 'message' | 'rotatedimage' | 'item1' | 'item2'> {
  msgid?: number
  photoid?: number
  terms?: [number, number]
}

const VOLUNTEERS = 11
/**
 * With eleven volunteers the user ids run from 25 to 35.
 */
const FIRST = 25

/** Everybody has done a few tasks more than the one before, and agreed with the others more often. */
const answersOf = (nth: number): Omit<Answer, 'id'>[] =>
  Array.from({ length: 3 + nth * 2 }, (_, n) => {
    // The remainder keeps every answer less than 88 days back, plus its hours. The last
    // volunteer's final answer has n = 22 and nth = 10, so 164 % 88 gives 76 days and 22 hours.
    const base = { userid: FIRST + nth, timestamp: ago({ days: (n * 7 + nth) % 88, hours: n }) }
    // The fourth of every four answers is about a photo, and these alternate: n = 3 is a Reject, 7
    // an Approve, 11 a Reject again.
    if (n % 4 === 3) return { ...base, photoid: 1021, result: n % 8 === 3 ? 'Reject' : 'Approve' }
    if (n % 4 === 2) return { ...base, terms: [1, 2] }
    // For nth = 2 the divisor is 4: n = 4 gives 12 % 4 = 0 and a negative score, n = 5 gives 15 %
    // 4 = 3 and a positive one.
    const agrees = (n * 3) % (nth + 2) !== 0 ? { score_positive: 1 } : { score_negative: 1 }
    const msgid = 141 + (n % 14)
    // Only multiples of five go on to be a Reject. As 10 and 15 have already left as terms and
    // photo, these are n = 0, 5 and 20.
    if (n % 5) return { ...base, ...agrees, msgid, result: 'Approve' }
    const msgcategory: PostProblem = n % 2 ? 'ShouldntBeHere' : 'CouldBeBetter'
    return { ...base, ...agrees, msgid, result: 'Reject', msgcategory, comments: 'Please say how big it is.' }
  })

/**
 * The ids run on from one volunteer to the next: the first has answers 1 to 3, the second 4 to 8.
 */
const answers = new Table<Answer>(() =>
  Array.from({ length: VOLUNTEERS }, (_, nth) => answersOf(nth))
    .flat()
    .map((answer, n) => ({ ...answer, id: n + 1 })),
)

function record({ msgid, photoid, terms, ...answer }: Answer, { origin }: Call): MicroVolunteering {
  const person = people.get(answer.userid)
  const post = posts.get(msgid)
  // A photo is stored without its post, so the post is found by searching the attachments.
  const shown = photoid && posts.find(({ attachments }) => attachments.some(({ id }) => id === photoid))
  const picture = shown && shown.attachments.find(({ id }) => id === photoid)
  return {
    ...answer,
    user: person && { id: person.id, displayname: person.displayname, trustlevel: person.trustlevel },
    message: post && { id: post.id, subject: post.subject },
    rotatedimage: picture ? { msgid: shown.id, thumb: absolute(picture.paththumb, origin)! } : undefined,
    item1: terms && { name: TERMS[terms[0]! - 1]! },
    item2: terms && { name: TERMS[terms[1]! - 1]! },
  }
}

function listed(call: Call) {
  const groupid = call.number('groupid')
  // Has to come before anything is read, since the list shows what other people answered.
  mustModerate(call.me, groupid)
  const start = call.optionalText('start') ?? ''
  const members = new Set(memberships.where((one) => one.groupid === groupid).map(({ userid }) => userid))
  // Sorting the newest first makes the cut keep the latest answers, 20 of them unless a limit is
  // given.
  return answers
    .where(({ userid, timestamp }) => members.has(userid) && timestamp >= start)
    .sort((a, b) => b.timestamp.localeCompare(a.timestamp))
    .slice(0, call.optionalNumber('limit') ?? 20)
}

resource('/microvolunteering', {
  GET: open((call) => {
    if (call.flag('list')) return { microvolunteerings: listed(call).map((one) => record(one, call)) }
    if (!call.visitor) return
    const userid = call.visitor.id
    // Two earlier rows give index 2, the search terms. After four rows there is no task, and then
    // no row is added either. A task counts as soon as it is handed out, whether or not it is
    // answered.
    const task = tasks(call)[given.where((one) => one.userid === userid).length]
    if (task) given.add({ userid })
    return { microvolunteering: task }
  }),

  POST: (call) => {
    const made = { userid: call.me.id, timestamp: now() }
    // Comes first because a pair of terms has no response, which everything below requires.
    if (call.has('searchterm1')) {
      answers.add({ ...made, terms: [call.number('searchterm1'), call.number('searchterm2')] })
      return
    }
    const result = call.text('response')
    if (result !== 'Approve' && result !== 'Reject') refuse('Unknown response')
    if (call.has('msgid')) {
      const { id: msgid } = posts.get(call.number('msgid')) ?? refuse('No such post')
      // Only a Reject needs a comment and a category. For an Approve this is false, and spreading
      // false adds no fields.
      const why = result === 'Reject' && {
        comments: call.text('comments'),
        msgcategory: call.text('msgcategory') as PostProblem,
      }
      answers.add({ ...made, result, msgid, ...why })
    } else if (call.has('photoid')) {
      // The turn is read as a number but not kept in the answer.
      call.number('deg')
      answers.add({ ...made, result, photoid: call.number('photoid') })
    } else {
      // Nothing is stored for this task; the number is only read.
      call.number('facebook')
    }
  },
})
