/*
 * Compares an item's name with fixed lists of words and with posts that the caller passes in.
 * isVague needs the whole name to match, while safetyAdvice accepts a keyword anywhere in it. All
 * comparisons ignore letter case, and a search that finds nothing gives undefined.
 */
import type { Message } from '@/records/message'
import type { Draft } from '@/store/helpers/draft'
import { twem } from '@/utils/emoji'

/**
 * Entries must be in lower case, because the name is lowered before it is looked up.
 */
const VAGUE_NAMES = [
  'eney fink',
  'eney think',
  'furniture',
  'household',
  'anything',
  'stuff',
  'things',
  'tools',
  'garden',
  'goods',
  "don't know",
  'items',
  'browsing',
  'browse',
  'any',
]

// The more specific advice comes later, and wins.
const WARNINGS = [
  {
    type: 'Upholstered household items and furniture',
    keywords: [
      'sofa',
      'couch',
      'settee',
      'armchair',
      'headboard',
      'stool',
      'futon',
      'mattress',
      'pillow',
      'cushion',
      'seat pad',
    ],
    message:
      'There is no requirement for trovanad items to have fire labels, but please be honest in your description or make sure you don’t ask for things that aren’t suitable for your use.',
  },
  {
    type: 'Cot Mattress',
    keywords: ['cot mattress'],
    message:
      'To be safe mattresses should be clean, dry and free from fabric tears, fit the cot snugly, with no gaps, firm and with no sagging.',
  },
  {
    type: 'Motorcycle and cycle helmets',
    keywords: ['helmet'],
    message: 'Using helmets that have been involved in a crash is not recommended.',
  },
  {
    type: 'Car seats',
    keywords: ['car seat', 'carseat', 'child car'],
    message:
      'These should be undamaged and suitable for the child’s weight and height, and fit securely in the vehicle.',
  },
]

export const isVague = (name: string) => VAGUE_NAMES.includes(name.toLowerCase())

/**
 * "Bike helmets" contains "helmet", so the plural needs no keyword of its own. Keywords must be in
 * lower case here too.
 */
export const safetyAdvice = (name: string) =>
  WARNINGS.findLast(({ keywords }) => keywords.some((keyword) => name.toLowerCase().includes(keyword)))

/** Of the member's own posts, an open one that has the draft's type and name. */
export function duplicateOf(draft: Pick<Draft, 'id' | 'type' | 'item'>, ownPosts: Message[]) {
  // Undefined for a draft without an item. It then matches nothing, since a post must have a name
  // to count.
  const name = draft.item?.toLowerCase()
  // A repost keeps the id of the post it copies, so that post is passed over. Stored names are
  // decoded before the comparison, as drafts hold emoji the way people see them.
  return ownPosts.findLast(
    ({ id, type, item, outcomes, isdraft }) =>
      id !== draft.id &&
      type === draft.type &&
      !outcomes?.length &&
      !isdraft &&
      item?.name &&
      twem(item.name).toLowerCase() === name,
  )
}
