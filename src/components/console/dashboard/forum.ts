import { decodeText } from './decodeText'

/** One of the latest posts of the volunteers' forum, as the forum describes it. */
export interface ForumPost {
  id: number
  name: string
  updated_at: string
  topic_title: string
  topic_slug: string
  topic_id: number
  post_number: number
  /** A path on the forum with "{size}" in it. */
  avatar_template: string
  raw: string
}

const SHOWN = 5
const LENGTH = 120

/** The first few of the forum's latest posts; none if the text is not such a list. */
export function latestPosts(json: string): ForumPost[] {
  try {
    const { latest_posts } = JSON.parse(json)
    return Array.isArray(latest_posts) ? latest_posts.slice(0, SHOWN) : []
  } catch {
    return []
  }
}

/** How a post begins, without the forum's marks for pictures and quotations. */
export function snippetOf(raw: string): string {
  const text = raw
    .replace('\n', ' ')
    .replace(/!\[image[^\]]*\](\([^)]*\))?/g, '')
    .replace(/\[quote[^\]]*\]|\[\/quote\]/g, '"')
    .replace(/>.*/s, '')
  return `${[...decodeText(text)].slice(0, LENGTH).join('')}...`
}
