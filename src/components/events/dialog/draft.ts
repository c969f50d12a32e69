import { SYSTEMWIDE } from '@/components/widgets/form/groupOptions'
import type { Happening } from '@/records/happening'
import type { Attachment } from '@/records/message'
import { datetimeshort } from '@/utils/dates'
import { readable, untwem } from '@/utils/emoji'
import { dateRow, isComplete, type DateRow } from '../dates/dateRows'
import { OPPORTUNITIES, type HappeningKind } from '../kinds'

/** What people call the fields. */
const TEXT_FIELDS = {
  title: 'title',
  description: 'description',
  timecommitment: 'time commitment',
  location: 'place',
  contactname: 'contact name',
  contactemail: 'contact email',
  contactphone: 'contact phone',
  contacturl: 'web link',
}

export const HAPPENING_FIELDS = { ...TEXT_FIELDS, dates: 'dates', photo: 'photo', groupid: 'community' }

type Texts = Record<keyof typeof TEXT_FIELDS, string>

/** What the form edits, with its emoji decoded. */
export interface Draft extends Texts {
  groupid: number | null
  photo: Attachment | null
  dates: DateRow[]
}

/** What a draft says, for comparing it with another. */
export interface Content extends Omit<Draft, 'dates'> {
  dates: string[]
}

export function draftOf(kind: HappeningKind, record?: Happening): Draft {
  const isSystemwide = kind === OPPORTUNITIES && record && !record.groups?.length
  const texts = Object.keys(TEXT_FIELDS).map((field) => [field, readable(record?.[field as keyof Texts])])
  return {
    ...(Object.fromEntries(texts) as Texts),
    groupid: isSystemwide ? SYSTEMWIDE : (record?.groups?.[0]?.id ?? null),
    photo: record?.photo ?? null,
    dates: record?.dates?.map(dateRow) ?? [],
  }
}

export const nameOfDate = ({ start, end }: DateRow) => `${datetimeshort(start)} to ${datetimeshort(end)}`

export const contentOf = ({ groupid, dates, ...others }: Draft): Content => ({
  ...others,
  groupid: groupid === SYSTEMWIDE ? null : groupid,
  dates: dates.filter(isComplete).map(nameOfDate),
})

/**
 * What a record has by somebody's own doing after they have tried to save a draft. Its dates are saved one by one, so a
 * failure can leave some old ones, or some new ones out.
 */
export function savedPart(draft: Content, before: Content, now: Content): Content {
  const hasChanged = (date: string, { dates }: Content) =>
    dates.includes(date) !== before.dates.includes(date)
  const isOwn = (date: string) => !hasChanged(date, now) || hasChanged(date, draft)
  return [...before.dates, ...now.dates].every(isOwn) ? { ...draft, dates: now.dates } : draft
}

/** The texts as the server stores them. The photo, the community and the dates are sent separately. */
export function textsOf(kind: HappeningKind, draft: Partial<Texts>): Partial<Texts> {
  const fields = (Object.keys(TEXT_FIELDS) as (keyof Texts)[]).filter(
    (field) => field in draft && (field !== 'timecommitment' || kind === OPPORTUNITIES),
  )
  return Object.fromEntries(fields.map((field) => [field, untwem(draft[field]!.trim())]))
}

/** Fills an empty title with the first line of the text in a photo, and an empty description with the rest. */
export function fillFromPhoto(draft: Draft, recognised: string) {
  const lineEnd = recognised.indexOf('\n')
  if (lineEnd >= 0) draft.title ||= recognised.slice(0, lineEnd).trim()
  draft.description ||= recognised.slice(lineEnd + 1).trim()
}
