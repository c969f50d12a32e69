/*
 * Lists the searches stored for a member and lets them delete their own.
 */
import { Table } from '../data/network'
import { refuse, resource } from '../server/server'

interface StoredSearch {
  id: number
  userid: number
  term: string
  daysago: number
}

const searches = new Table<StoredSearch>(() => [
  { id: 1, userid: 5, term: 'bookcase', daysago: 0 },
  { id: 2, userid: 5, term: 'garden tools', daysago: 1 },
  { id: 3, userid: 5, term: 'cot', daysago: 90 },
  { id: 4, userid: 5, term: 'piano', daysago: 91 },
  { id: 5, userid: 1, term: 'bicycle', daysago: 7 },
])

resource('/usersearch', {
  GET: ({ me }) => ({
    usersearches: searches
      .where(({ userid }) => userid === me.id)
      .map(({ id, term, daysago }) => ({ id, term, daysago })),
  }),

  DELETE: (call) => {
    const search = searches.get(call.number('id'))
    // An unknown id leaves `search` undefined, so it fails this comparison too and gets the same
    // answer as somebody else's search. Past this line the search exists.
    if (search?.userid !== call.me.id) refuse('No such search')
    searches.delete(search!.id)
  },
})
