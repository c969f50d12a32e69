/*
 * Describes community fields as data, so that a form can be built from lists instead of being
 * written out field by field. Each entry says where its value lives, which texts go with it and,
 * where needed, which control edits it. A dotted name has the form that `getDeep` and `setDeep`
 * walk once it is split, and `usual` has the shape that `inForce` takes.
 */
import { USUAL_DAYS } from '@/components/modposts/card/duplicates'

/** One field of a community. */
export interface GroupSetting {
  /** A field of the record, or a dotted path into its `settings`. */
  name: 'tagline' | `settings.${string}`
  label: string
  description?: string
  type?: 'input' | 'number' | 'textarea' | 'toggle'
  /** For a number. */
  step?: number
  /** For a textarea. */
  rows?: number
  toggleChecked?: string
  toggleUnchecked?: string
  /** The toggle shows on while nothing is stored. */
  onWhenAbsent?: boolean
  /** A part of the settings, and what is in force while the community has stored nothing there. */
  usual?: [part: string, inForce: object]
}

/**
 * The three duplicate settings share this because the fallback covers the part as a whole. While
 * nothing is stored, setting `offer` to 14 on top of it saves check 1, offer 14 and wanted
 * `USUAL_DAYS`. Once anything is stored under `duplicates`, even just a check of 0, none of these
 * values is filled in.
 */
const USUAL_DUPLICATES: GroupSetting['usual'] = [
  'duplicates',
  { check: 1, offer: USUAL_DAYS, wanted: USUAL_DAYS },
]

/**
 * Without `as const` the type would widen to string, and the entries that spread this would no
 * longer fit `GroupSetting`.
 */
const YES_OR_NO = { type: 'toggle', toggleChecked: 'Yes', toggleUnchecked: 'No' } as const

export const TAGLINE: GroupSetting = {
  name: 'tagline',
  label: 'Tagline',
  description: 'A short, snappy line that is shown with the name of your community.',
}

/**
 * A missing flag reads as off in `isOn`, so the two features that are allowed by default need
 * `onWhenAbsent`. The closed flag goes without it.
 */
export const FEATURES: GroupSetting[] = [
  {
    name: 'settings.communityevents',
    label: 'Allow community events?',
    description: 'Whether members can post local events.',
    ...YES_OR_NO,
    onWhenAbsent: true,
  },
  {
    name: 'settings.volunteering',
    label: 'Allow volunteer opportunities?',
    description: 'Whether members can ask for volunteers.',
    ...YES_OR_NO,
    onWhenAbsent: true,
  },
  {
    name: 'settings.closed',
    label: 'Community closed?',
    description: 'Members are told that the community is closed.',
    type: 'toggle',
    toggleChecked: 'Closed',
    toggleUnchecked: 'Open',
  },
]

export const KEYWORDS: GroupSetting[] = [
  { name: 'settings.keywords.offer', label: 'Your word for OFFER' },
  { name: 'settings.keywords.wanted', label: 'Your word for WANTED' },
]

export const REPEATS: GroupSetting[] = [
  {
    name: 'settings.duplicates.check',
    label: 'Flag duplicate posts?',
    description: 'Warns moderators about a post that is repeated too soon.',
    ...YES_OR_NO,
    usual: USUAL_DUPLICATES,
  },
  {
    name: 'settings.duplicates.offer',
    label: 'OFFER duplicate period',
    description: 'The number of days within which a repeated OFFER counts as a duplicate.',
    type: 'number',
    usual: USUAL_DUPLICATES,
  },
  {
    name: 'settings.duplicates.wanted',
    label: 'WANTED duplicate period',
    description: 'The number of days within which a repeated WANTED counts as a duplicate.',
    type: 'number',
    usual: USUAL_DUPLICATES,
  },
  {
    name: 'settings.reposts.offer',
    label: 'OFFER repost interval',
    description: 'In days. Standard messages insert it for $repostoffer.',
    type: 'number',
  },
  {
    name: 'settings.reposts.wanted',
    label: 'WANTED repost interval',
    description: 'In days. Standard messages insert it for $repostwanted.',
    type: 'number',
  },
]
