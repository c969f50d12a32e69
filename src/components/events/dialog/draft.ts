import { SYSTEMWIDE } from '@/components/widgets/form/groupOptions'
import type { Happening } from '@/records/happening'
import type { Attachment } from '@/records/message'
import { readable, untwem } from '@/utils/emoji'
import { dateRow, type DateRow } from '../dates/dateRows'
import { OPPORTUNITIES, type HappeningKind } from '../kinds'

const TEXT_FIELDS = [
  'title',
  'description',
  'timecommitment',
  'location',
  'contactname',
  'contactemail',
  'contactphone',
  'contacturl',
] as const

type Texts = Record<(typeof TEXT_FIELDS)[number], string>

/** What the form edits, with its emoji decoded. */
export interface Draft extends Texts {
  groupid: number | null
  photo: Attachment | null
  dates: DateRow[]
}

export function draftOf(kind: HappeningKind, record?: Happening): Draft {
  const isSystemwide = kind === OPPORTUNITIES && record && !record.groups?.length
  return {
    ...(Object.fromEntries(TEXT_FIELDS.map((field) => [field, readable(record?.[field])])) as Texts),
    groupid: isSystemwide ? SYSTEMWIDE : (record?.groups?.[0]?.id ?? null),
    photo: record?.photo ?? null,
    dates: record?.dates?.map(dateRow) ?? [],
  }
}

/** The texts as the server stores them. The photo, the community and the dates are sent separately. */
export function textsOf(kind: HappeningKind, draft: Draft): Partial<Texts> {
  const fields = TEXT_FIELDS.filter((field) => field !== 'timecommitment' || kind === OPPORTUNITIES)
  return Object.fromEntries(fields.map((field) => [field, untwem(draft[field].trim())]))
}

/** Fills an empty title with the first line of the text in a photo, and an empty description with the rest. */
export function fillFromPhoto(draft: Draft, recognised: string) {
  const lineEnd = recognised.indexOf('\n')
  if (lineEnd >= 0) draft.title ||= recognised.slice(0, lineEnd).trim()
  draft.description ||= recognised.slice(lineEnd + 1).trim()
}
