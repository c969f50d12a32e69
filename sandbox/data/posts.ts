import type { Time } from '../../src/records/common'
import type { PostingHistory } from '../../src/records/member'
import type { Attachment, Message } from '../../src/records/message'
import type { PostCollection, PostType } from '../../src/records/post'
import { groups } from './groups'
import { MS_PER_DAY, Table } from './network'
import type { Person } from './people'
import { locations } from './places'
import { countQueue } from './work'

/** A community's entry of a post. */
export interface Entry {
  groupid: number
  collection: PostCollection
  arrival: Time
  approvedby?: number
}

// Stored in the app's own shape; people, places and communities are added for each request.
type AsSeen = Pick<
  Message,
  | 'type'
  | 'subject'
  | 'textbody'
  | 'item'
  | 'lat'
  | 'lng'
  | 'availableinitially'
  | 'availablenow'
  | 'by'
  | 'isdraft'
  | 'deleted'
  | 'source'
  | 'sourceheader'
  | 'fromip'
  | 'fromcountry'
  | 'spamreason'
  | 'worry'
  | 'microvolunteering'
  | 'message'
>

export interface Post extends AsSeen {
  /** The community to which it goes when it is next posted. */
  postTo?: number
  id: number
  fromuser: number
  locationid?: number
  entries: Entry[]
  attachments: Attachment[]
  outcomes: NonNullable<Message['outcomes']>
  edits: NonNullable<Message['edits']>
  /** Members to whom it is promised. */
  promises: number[]
  related: number[]
  heldby?: number | null
  date: Time
}

const KEYWORDS = { Offer: 'OFFER', Wanted: 'WANTED', Other: 'OTHER' }

/** "OFFER: Oak bookcase (Ashcombe SB1)" */
export function subjectOf(type: PostType, item: string, groupid?: number, locationid?: number) {
  const town = groups.get(groupid)?.namedisplay.replace(' Trovana', '')
  const [outcode] = locations.get(locationid)?.name.split(' ') ?? []
  return `${KEYWORDS[type]}: ${item} (${[town, outcode].filter(Boolean).join(' ')})`
}

export const photo = (id: number, name: string): Attachment => {
  const path = `/pictures/post/${name.toLowerCase().replace(/\W+/g, '-')}.svg`
  return { id, path, paththumb: path }
}

/** How far the sample photos have been turned to the left, in degrees. */
export const rotations = new Table<{ id: number; path: string; turned: number }>(() => [])

/** A photo that somebody has uploaded. */
export const uploaded = (id: number): Attachment => {
  const path = `/pictures/upload/${id}`
  return { id, path, paththumb: path }
}

export const posts = new Table<Post>()

export const entryOn = (post: Post, groupid: number) =>
  post.entries.find((entry) => entry.groupid === groupid)

export const daysSince = (time: Time) => Math.floor((Date.now() - Date.parse(time)) / MS_PER_DAY)

/** All that somebody has posted, newest first: one entry for each community. */
export const historyOf = (person: Person): PostingHistory[] =>
  posts
    .where(({ fromuser, isdraft }) => fromuser === person.id && !isdraft)
    .flatMap(({ id, type, subject, deleted, outcomes, entries }) =>
      entries.map(({ groupid, collection, arrival }) => ({
        id,
        type,
        subject,
        groupid,
        collection,
        arrival,
        postdate: arrival,
        daysago: daysSince(arrival),
        deleted: !!deleted,
        outcome: outcomes[0]?.outcome ?? null,
      })),
    )
    .sort((a, b) => b.arrival.localeCompare(a.arrival))

export const needsReview = ({ edits }: Post) => edits.some(({ reviewrequired }) => reviewrequired)

countQueue(
  'pending',
  () =>
    posts
      .where(({ deleted, isdraft }) => !deleted && !isdraft)
      .flatMap(({ entries, heldby }) =>
        entries
          .filter(({ collection }) => collection === 'Pending')
          .map(({ groupid }) => ({ groupid, heldby })),
      ),
  'pendingother',
)

countQueue('editreview', () =>
  posts
    .where((post) => !post.deleted && needsReview(post))
    .flatMap(({ entries }) => entries.slice(0, 1).map(({ groupid }) => ({ groupid }))),
)
