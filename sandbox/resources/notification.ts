/*
 * Gives members their own notifications, newest first in pages of ten, or just the number not yet
 * seen, and marks them as seen. GET and POST both start from the caller's own rows, so the id of
 * somebody else's notification is refused like one that doesn't exist.
 */
import { publicRecord } from '../data/members'
import { news, notifications, type StoredNotification } from '../data/news'
import { people } from '../data/people'
import { idKey, refuse, resource, type Call } from '../server/server'

const CHUNK = 10

const mine = ({ me }: Call) => notifications.where(({ userid }) => userid === me.id)

function record({ userid, fromuser, newsfeedid, ...stored }: StoredNotification, { origin }: Call) {
  const person = people.get(fromuser)
  const item = news.get(newsfeedid)
  return {
    ...stored,
    fromuser: person && publicRecord(person, origin),
    newsfeed: item && { id: item.id, type: item.type, message: item.message },
  }
}

resource('/notification', {
  GET: (call) => {
    if (call.flag('count')) return { count: mine(call).filter(({ seen }) => !seen).length }
    // The id breaks ties here and again in the key for `pageAfter`, so notifications with the same
    // timestamp keep distinct places from page to page.
    const newestFirst = mine(call).sort((a, b) => b.timestamp.localeCompare(a.timestamp) || b.id - a.id)
    const { entries, context } = call.pageAfter(
      newestFirst,
      ({ timestamp, id }) => `${timestamp} ${idKey(id)}`,
      CHUNK,
    )
    return { notifications: entries.map((one) => record(one, call)), context }
  },

  POST: (call) => {
    if (call.text('action') === 'AllSeen') {
      for (const one of mine(call)) one.seen = true
      return
    }
    if (call.text('action') !== 'Seen') refuse('Unknown action')
    const found = mine(call).find(({ id }) => id === call.number('id')) ?? refuse('No such notification')
    found.seen = true
  },
})
