import type { CommentLine } from '@/records/comment'

// Strangers write the texts that these patterns search. Each attempt to match must therefore begin where no earlier
// one has looked, or a long text would freeze the page.

/** A mail address in a text. */
export const EMAIL_REGEX =
  /(?:(?<![^<>()[\]\\.,;:\s@"]\.?)[^<>()[\]\\.,;:\s@"]+(?:\.[^<>()[\]\\.,;:\s@"]+)*|"(?<!".*?").+")@(?:\[\d{1,3}\.\d{1,3}\.\d{1,3}\.\d{1,3}\]|(?:[a-zA-Z\-0-9]+\.)+[a-zA-Z]{2,})/

/** Every web link in a text. */
export const URL_REGEX =
  /https?:\/\/(www\.)?[-a-zA-Z0-9@:%._+~#=]{1,256}\.[a-zA-Z0-9()]{1,6}\b[-a-zA-Z0-9()@:%_+.~#?&/=]*/g

/** The type, the item and the place of a post's subject: "OFFER: Chair (Leeds LS1)". */
export const SUBJECT_REGEX = /^((?:(?!:[^)]).)*|.*(?=:$)):([^)].*)\(((?:(?!\().)*)\)/m

/** The commonest words of UK street addresses. */
export const ADDRESS_WORDS = [
  'house',
  'flat',
  'road',
  'close',
  'lane',
  'drive',
  'avenue',
  'street',
  'way',
  'court',
  'place',
  'gardens',
  'crescent',
  'park',
  'grove',
  'terrace',
]

/** Words that name a day. The first that a text holds counts, so the order matters. */
export const DAY_WORDS = [
  'mon',
  'tue',
  'wed',
  'thu',
  'fri',
  'sat',
  'sun',
  'monday',
  'tuesday',
  'wednesday',
  'thursday',
  'friday',
  'saturday',
  'sunday',
  'today',
  'tomorrow',
  'this afternoon',
  'this evening',
  'tonight',
]

/** How members who have chosen nothing hear of chat messages. */
export const NOTIFIED_BY = { email: true, emailmine: false, push: true, facebook: true, app: true }

export const MAX_MAP_ZOOM = 14

/** The fields that hold the lines of a note. */
export const NOTE_LINES = Array.from({ length: 11 }, (_, n) => `user${n + 1}` as CommentLine)
