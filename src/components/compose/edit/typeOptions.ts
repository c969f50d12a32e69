import type { MyGroup } from '@/records/group'
import type { PostType } from '@/records/post'

/** The two post types, in the community's own words. */
export const typeOptions = (group?: MyGroup): { value: PostType; text: string }[] => [
  { value: 'Offer', text: group?.settings?.keywords?.offer || 'OFFER' },
  { value: 'Wanted', text: group?.settings?.keywords?.wanted || 'WANTED' },
]
