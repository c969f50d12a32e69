/*
 * Applies changes to posts and sends posts out to a community. change writes the sent fields onto
 * a draft or published post; edit wraps it for published ones and records what differs.
 * joinAndPost picks the community, finds or opens the account, makes it a member and replaces the
 * post's entries with a single new one. The checks rely on refuse and deny not returning: the
 * lines after them take the values as valid.
 */
import type { PostType } from '../../src/records/post'
import { groups, join, membershipOf, moderates } from './groups'
import { note } from './logs'
import { now } from './network'
import { enrol, personByEmail, type Person } from './people'
import { locations } from './places'
import { moderatesPost } from './postRecord'
import { subjectOf, uploaded, type Post } from './posts'
import { deny, refuse, type Call } from '../server/server'

export function attachmentsOf(post: Post, ids: number[]) {
  // A photo already on the post keeps its stored path; an unknown id is taken for a new upload.
  // The ids that were sent set the order, and photos not among them drop out.
  return ids.map((id) => post.attachments.find((attachment) => attachment.id === id) ?? uploaded(id))
}

const TYPES = ['Offer', 'Wanted']

/** Applies the fields that were sent, after all of them have been validated. */
export function change(call: Call, post: Post) {
  const type = (call.optionalText('msgtype') ?? post.type) as PostType
  // Checked only when a type was sent, so a post stored with another type can still have its other
  // fields changed.
  if (call.has('msgtype') && !TYPES.includes(type)) refuse('A post is an Offer or a Wanted.')
  const postcode = call.optionalText('location')
  const place = postcode ? locations.find(({ name }) => name === postcode) : locations.get(post.locationid)
  if (postcode && !place) refuse('Unknown postcode')
  const groupid = call.optionalNumber('groupid')
  if (groupid && !groups.get(groupid)) refuse('No such group')
  const name = call.optionalText('item') ?? post.item?.name
  // The subject is rebuilt only when something it is made of was sent. Changing just the text
  // keeps the subject as it stands, and a subject that was sent wins over both.
  const renamed = name && (call.has('item') || call.has('msgtype') || postcode)
  const subject = renamed ? subjectOf(type, name, post.entries[0]?.groupid, place?.id) : post.subject
  Object.assign(post, {
    type,
    subject: call.optionalText('subject') ?? subject,
    ...call.pick('textbody', 'availablenow', 'availableinitially'),
  })
  if (groupid) post.postTo = groupid
  if (name) post.item = { ...post.item, name }
  if (postcode) Object.assign(post, { locationid: place!.id, lat: place!.lat, lng: place!.lng })
  // An empty list removes all photos, while leaving the field out keeps them.
  if (call.has('attachments')) post.attachments = attachmentsOf(post, call.list<number>('attachments'))
}

/** Edits a published post. A moderated member's edits wait for review. */
export function edit(call: Call, post: Post) {
  // change writes to this same object, so the old values must be read before it runs.
  const { subject, textbody } = post
  // Compared as text, because two arrays are never equal by `===`. Photos 3, 4 put as 4, 3 count
  // as a change.
  const images = () => JSON.stringify(post.attachments.map(({ id }) => id))
  const before = images()
  change(call, post)
  const changes = {
    ...(subject !== post.subject && { oldsubject: subject, newsubject: post.subject }),
    ...(textbody !== post.textbody && { oldtext: textbody, newtext: post.textbody }),
    ...(before !== images() && { oldimages: before, newimages: images() }),
  }
  // Changes to other fields, such as `availablenow`, leave no entry among the edits.
  if (!Object.keys(changes).length) return
  const mustBeSeen = post.entries.some(
    ({ groupid, collection }) =>
      collection === 'Approved' && membershipOf(call.me.id, groupid)?.ourpostingstatus === 'MODERATED',
  )
  post.edits.unshift({
    id: Date.now(),
    reviewrequired: mustBeSeen && !moderatesPost(post, call.me) ? 1 : 0,
    ...changes,
  })
}

/** Finds the community for a post: the one chosen, or else the nearest to its place. */
function communityOf(post: Post) {
  const chosen = post.postTo ?? post.entries[0]?.groupid
  // Squared degrees are enough here, as only the order of the distances counts.
  const distance = ({ lat, lng }: { lat: number; lng: number }) =>
    (lat - (post.lat ?? 0)) ** 2 + (lng - (post.lng ?? 0)) ** 2
  const nearest = () =>
    groups
      .where(({ publish, type }) => publish && type === 'Trovana')
      .sort((a, b) => distance(a) - distance(b))[0]
  return groups.get(chosen) ?? nearest() ?? refuse('There is no community to post on.')
}

/**
 * joinAndPost refuses the group with this id to everybody.
 */
const FARROW = 6

export function joinAndPost(call: Call, post: Post) {
  const email = call.text('email')
  const known: Person | undefined = call.visitor ?? personByEmail(email)
  if (post.fromuser && post.fromuser !== known?.id) deny()
  const { id: groupid, settings } = communityOf(post)
  // Read before the join below, so it stays undefined for somebody who is only now becoming a
  // member. Their post is then Pending, unless they moderate the group.
  const membership = known && membershipOf(known.id, groupid)
  if (groupid === FARROW || settings?.closed || membership?.ourpostingstatus === 'PROHIBITED') {
    refuse('Not allowed to post on this group')
  }
  const newpassword = crypto.randomUUID().slice(0, 8)
  const person = known ?? enrol(email.replace(/@.*/, ''), email, { password: newpassword })
  join(person.id, groupid)
  // Until they give their home, members are where they have posted.
  person.lat ??= post.lat
  person.lng ??= post.lng
  const isModerated = membership?.ourpostingstatus !== 'DEFAULT' && !moderates(person, groupid)
  const collection = isModerated ? 'Pending' : 'Approved'
  // Must come before the assignment, which sets `isdraft` to false; after it, each post would be
  // noted as a repost.
  note('Message', post.isdraft ? 'Received' : 'Repost', { msgid: post.id, userid: person.id, groupid })
  // The whole object is worked out before any of it is written, so `promises` still sees the old
  // outcomes although `outcomes` is emptied above it.
  Object.assign(post, {
    fromuser: person.id,
    isdraft: false,
    date: now(),
    // What went wrong after its outcome starts afresh. While it is open, the thing stays promised.
    outcomes: [],
    by: undefined,
    edits: [],
    promises: post.outcomes.length ? [] : post.promises,
    entries: [{ groupid, collection, arrival: now() }],
    subject: post.item ? subjectOf(post.type, post.item.name, groupid, post.locationid) : post.subject,
  })
  // The password is returned only for an account opened here; for a known member the generated one
  // is unused.
  return { groupid, ...(!known && { newuser: person.id, newpassword }) }
}
