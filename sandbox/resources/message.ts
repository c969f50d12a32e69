/*
 * Reads, writes and moderates posts. A post keeps one entry for each group it is on, with the
 * collection it is in there, so approving, rejecting or deleting concerns one group while a hold
 * concerns the post as a whole. A POST finds the post, runs the action named in the request and
 * then writes to the log if `LOGGED` has a name for it. An action checks the caller before it
 * changes anything, since a refusal ends the request but undoes nothing.
 */
import type { Outcome, PostCollection } from '../../src/records/post'
import type { Happiness } from '../../src/records/member'
import { SUBJECT_REGEX } from '../../src/utils/constants'
import { chatMails, openRoom, say, sendModMail } from '../data/chats'
import { feedback } from '../data/feedback'
import { membershipOf, moderates, mustModerate, mustVolunteer } from '../data/groups'
import { note } from '../data/logs'
import { tellModerators } from '../data/members'
import { now } from '../data/network'
import { people } from '../data/people'
import { attachmentsOf, change, edit, joinAndPost } from '../data/posting'
import { entriesFor, moderatesPost, postRecord } from '../data/postRecord'
import { entryOn, historyOf, posts, type Post } from '../data/posts'
import { deny, open, refuse, resource, type Call } from '../server/server'
import { sessionPart } from './session'

tellModerators((person) => ({ messagehistory: historyOf(person) }))

const isLive = ({ deleted, outcomes, entries }: Post) =>
  !deleted && !outcomes.length && entries.some(({ collection }) => collection === 'Approved')

sessionPart('openposts', ({ me }) => ({
  openposts: posts.where((post) => post.fromuser === me.id && isLive(post)).length,
}))

const find = (call: Call): Post => posts.get(call.number('id')) ?? refuse('No such post')

const ANYWHERE: PostCollection[] = ['Pending', 'Approved', 'Rejected']

/** A post can be moderated only once, and not while somebody else holds it. */
function entryToJudge(call: Call, post: Post, collections: PostCollection[]) {
  const { me } = call
  const groupid = call.number('groupid')
  mustModerate(me, groupid)
  const entry = entryOn(post, groupid)
  // Approving and rejecting allow 'Pending' alone, deleting also 'Approved' and 'Rejected'. A post
  // that was never on this group gets the same answer.
  if (!entry || post.deleted || !collections.includes(entry.collection)) {
    refuse('This post has been dealt with already.')
  }
  // One's own hold is no obstacle.
  if (post.heldby && post.heldby !== me.id) {
    refuse(`${people.get(post.heldby)?.displayname} holds this post. Please check with them first.`)
  }
  return entry
}

function mailPoster(call: Call, post: Post) {
  // Returns quietly, so that a post can still be rejected or deleted without a mail or after its
  // poster has gone.
  if (!call.optionalText('body') || !people.get(post.fromuser)) return
  const [subject, body] = [call.optionalText('subject'), call.text('body')]
  const groupid = call.number('groupid')
  sendModMail({ groupid, from: call.me.id, to: post.fromuser, subject, body, refmsgid: post.id })
}

function takeOff(post: Post, groupid: number) {
  // The post goes from this group only. It counts as deleted once the last entry has gone, and any
  // hold ends either way.
  post.entries = post.entries.filter((entry) => entry.groupid !== groupid)
  post.heldby = null
  if (!post.entries.length) post.deleted = now()
}

const mustModeratePost = (call: Call, post: Post) => moderatesPost(post, call.me) || deny()

const mustOwn = (call: Call, post: Post) => post.fromuser === call.me.id || deny()

/** Tells somebody in their chat with the poster what has become of a promise. */
function tell(post: Post, userid: number, type: 'Promised' | 'Reneged') {
  // The poster is the first user of the chat and also the speaker, so both kinds of message stand
  // in their name.
  const room = openRoom({ chattype: 'User2User', user1: post.fromuser, user2: userid })
  say(room, post.fromuser, { type, refmsgid: post.id })
}

function count(call: Call, post: Post, taken: number) {
  mustOwn(call, post)
  const userid = call.optionalNumber('userid') ?? null
  // An earlier count by the same person is left out, so the new one replaces it. A missing user is
  // matched as null, as one unnamed taker. Of 5 items, with 2 taken by others and 2 now, the total
  // is 4 and 1 stays available. A count of 0 removes the taker.
  const others = (post.by ?? []).filter((taker) => (taker.userid ?? null) !== userid)
  const total = others.reduce((sum, taker) => sum + taker.count, taken)
  if (total > (post.availableinitially ?? 1)) refuse('There were not that many.')
  const displayname = people.get(userid ?? undefined)?.displayname
  post.by = taken ? [...others, { userid, displayname, count: taken }] : others
  post.availablenow = (post.availableinitially ?? 1) - total
}

const OUTCOMES = ['Taken', 'Received', 'Withdrawn']

const actions: Record<string, (call: Call, post: Post) => object | void> = {
  Approve: (call, post) => {
    const entry = entryToJudge(call, post, ['Pending'])
    // Both refusals come before the mail, so nobody hears of an approval that was refused.
    if (!people.get(post.fromuser)) refuse('Whoever posted this has left, so it cannot be approved.')
    mailPoster(call, post)
    Object.assign(entry, { collection: 'Approved', approvedby: call.me.id })
    post.heldby = null
  },
  Reject: (call, post) => {
    const entry = entryToJudge(call, post, ['Pending'])
    mailPoster(call, post)
    entry.collection = 'Rejected'
    post.heldby = null
  },
  Delete: (call, post) => {
    const { groupid } = entryToJudge(call, post, ANYWHERE)
    mailPoster(call, post)
    takeOff(post, groupid)
  },
  Spam: (call, post) => takeOff(post, entryToJudge(call, post, ANYWHERE).groupid),
  // Does not use `entryToJudge`: a reply is possible in any collection and while somebody else
  // holds the post.
  Reply: (call, post) => {
    mustModerate(call.me, call.number('groupid'))
    if (!entryOn(post, call.number('groupid'))) deny()
    if (!people.get(post.fromuser)) refuse('Whoever posted this has left.')
    // Asked for here because `mailPoster` would do nothing, without a word, if it were missing.
    call.text('body')
    mailPoster(call, post)
  },
  Hold: (call, post) => {
    mustModeratePost(call, post)
    post.heldby = call.me.id
  },
  Release: (call, post) => {
    mustModeratePost(call, post)
    post.heldby = null
  },

  ApproveEdits: (call, post) => {
    mustModeratePost(call, post)
    for (const edit of post.edits) edit.reviewrequired = 0
  },
  RevertEdits: (call, post) => {
    mustModeratePost(call, post)
    // Each open edit puts its old values back over those from the edit before it, so the last in
    // the list decides.
    for (const edit of post.edits.filter(({ reviewrequired }) => reviewrequired)) {
      if (edit.oldsubject) {
        post.subject = edit.oldsubject
        const [, , item] = edit.oldsubject.match(SUBJECT_REGEX) ?? []
        if (post.item && item) post.item.name = item.trim()
      }
      // An edit without an old text leaves the text alone, but an empty old text is put back.
      post.textbody = edit.oldtext ?? post.textbody
      if (edit.oldimages) post.attachments = attachmentsOf(post, JSON.parse(edit.oldimages))
      edit.reviewrequired = 0
    }
  },

  Move: (call, post) => {
    const groupid = call.number('groupid')
    mustModerate(call.me, groupid)
    const entries = post.entries.filter((one) => moderates(call.me, one.groupid))
    // Only groups that the caller moderates can give up the post, and a pending entry goes first.
    // The entry keeps its collection, so an approved post arrives approved.
    const entry = entries.find(({ collection }) => collection === 'Pending') ?? entries[0] ?? deny()
    if (entryOn(post, groupid)) refuse('It is on that community already.')
    if (!membershipOf(post.fromuser, groupid)) refuse('Whoever posted this is not a member there.')
    entry.groupid = groupid
  },
  BackToPending: (call, post) => {
    mustModeratePost(call, post)
    for (const entry of post.entries) {
      // Entries in groups that the caller does not moderate stay approved.
      if (entry.collection === 'Approved' && moderates(call.me, entry.groupid)) entry.collection = 'Pending'
    }
  },

  Outcome: (call, post) => {
    if (post.fromuser !== call.me.id) mustModeratePost(call, post)
    const outcome = call.text('outcome') as Outcome['outcome']
    if (!OUTCOMES.includes(outcome)) refuse('Unknown outcome')
    // The latest outcome comes first; earlier ones stay.
    post.outcomes.unshift({ outcome, timestamp: now() })
    const [happiness, comments] = [call.optionalText('happiness'), call.optionalText('comment')]
    // An outcome alone is no feedback: it takes a happiness or a comment, and a group to file it
    // under.
    if (!post.entries.length || !(happiness || comments)) return
    feedback.add({
      outcome,
      comments,
      fromuser: post.fromuser,
      messageid: post.id,
      timestamp: now(),
      groupid: post.entries[0]!.groupid,
      happiness: happiness as Happiness | undefined,
      reviewed: false,
    })
  },
  // Only records the intention for the next mail; it sets no outcome.
  OutcomeIntended: (call, post) => {
    mustOwn(call, post)
    call.text('outcome')
  },
  Promise: (call, post) => {
    mustOwn(call, post)
    const userid = call.number('userid')
    if (!people.get(userid)) refuse('No such member')
    // Promising twice to the same person sends no second message.
    if (post.promises.includes(userid)) return
    post.promises.push(userid)
    tell(post, userid, 'Promised')
  },
  Renege: (call, post) => {
    mustOwn(call, post)
    const userid = call.number('userid')
    if (!post.promises.includes(userid)) refuse('It was not promised to them.')
    post.promises = post.promises.filter((one) => one !== userid)
    tell(post, userid, 'Reneged')
  },
  AddBy: (call, post) => count(call, post, call.number('count')),
  RemoveBy: (call, post) => count(call, post, 0),
  PartnerConsent: (call, post) => {
    mustModeratePost(call, post)
    call.text('partner')
  },
}

/** What the log calls them. */
const LOGGED: Record<string, string> = {
  Approve: 'Approved',
  Reject: 'Rejected',
  Delete: 'Deleted',
  Reply: 'Replied',
  Hold: 'Hold',
  Release: 'Release',
  Outcome: 'Outcome',
}

resource('/message', {
  GET: open((call) => {
    if (call.optionalText('collection') === 'Chat') {
      mustVolunteer(call.me)
      return { message: chatMails.get(call.number('id')) ?? refuse('No such mail') }
    }
    const post = find(call)
    // Posters can see their own post wherever it is; others need an entry that `entriesFor` lets
    // them have. Deleted posts get the same answer as unknown ones.
    const mayLook = post.fromuser === call.visitor?.id || entriesFor(post, call.visitor).length > 0
    if (!mayLook || post.deleted) refuse('No such post')
    const message = moderatesPost(post, call.visitor) ? post.message : undefined
    return { message: { ...postRecord(post, call, call.flag('summary')), message } }
  }),

  POST: open((call) => {
    const post = find(call)
    const action = call.text('action')
    if (action === 'JoinAndPost') return joinAndPost(call, post)
    if (action === 'View') return
    // Gives the log a group for actions such as Hold, whose request may name none.
    const [entry] = post.entries
    const answer = (actions[action] ?? refuse('Unknown action'))(call, post)
    // Reached only if the action was not refused. Actions without a name in `LOGGED`, such as
    // Promise, are not noted here.
    if (LOGGED[action]) {
      note('Message', LOGGED[action], {
        msgid: post.id,
        userid: post.fromuser,
        byuserid: call.me.id,
        groupid: call.optionalNumber('groupid') ?? entry?.groupid,
        stdmsgid: call.optionalNumber('stdmsgid'),
        text: call.optionalText('outcome') ?? call.optionalText('subject'),
      })
    }
    return answer
  }),

  PUT: open((call) => {
    const draft: Omit<Post, 'id'> = {
      type: 'Offer',
      subject: '',
      fromuser: call.visitor?.id ?? 0,
      isdraft: true,
      date: now(),
      entries: [],
      attachments: [],
      outcomes: [],
      edits: [],
      promises: [],
      related: [],
      availableinitially: 1,
      availablenow: 1,
      source: 'Platform',
      sourceheader: 'Trovana App',
    }
    // `change` works on a full post, so it gets the id 0 until it is added. Nothing is stored if
    // `change` refuses.
    const checked = { ...draft, id: 0 }
    change(call, checked)
    const groupid = call.optionalNumber('groupid')
    const { id } = posts.add(checked)
    if (groupid) posts.get(id)!.entries = [{ groupid, collection: 'Pending', arrival: now() }]
    return { id }
  }),

  PATCH: (call) => {
    const post = find(call)
    if (post.fromuser !== call.me.id) mustModeratePost(call, post)
    if (post.isdraft) change(call, post)
    else edit(call, post)
  },

  DELETE: (call) => {
    const post = find(call)
    mustOwn(call, post)
    // Only marks the post: it stays in the table with its entries, and `isLive` and GET turn it
    // away.
    post.deleted = now()
  },
})
