import type { NewsItem } from '@/records/newsfeed'

const MAX_FETCHES = 99

/** Fetches an item and then the head of its thread. Resolves to the head's id, or to null if there is none. */
export async function findThreadHead(
  id: number,
  fetch: (query: { id: number }) => Promise<NewsItem | undefined>,
) {
  const visited = new Set<number>()
  while (!visited.has(id) && visited.size < MAX_FETCHES) {
    visited.add(id)
    const item = await fetch({ id })
    if (!item) return null
    if (item.threadhead === id) return id
    id = item.threadhead
  }
  return null
}
