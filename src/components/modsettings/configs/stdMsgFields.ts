/*
 * Supplies what an editor needs to show a standard message: the shape of a draft, the names of its
 * fields for use in sentences, and the one-line fields with their options. The field list depends
 * on the draft's current action and on the section's types, so it has to be built again when
 * either changes. The names also serve `useStdMsgEdit`, which passes them on when it merges a
 * draft with a colleague's version.
 */
import type { StdMsg, StdMsgAction } from '@/records/modconfig'
import type { DraftNames } from '@/utils/mergeEdits'

interface Choice {
  value: string | number | null
  text: string
  disabled?: boolean
}

/**
 * The text doubles as the value, which matches no action, so filtering by types also drops the
 * headings.
 */
const heading = (text: string): Choice => ({ value: text, text, disabled: true })
/**
 * Disabled, so it can be shown at the top of a select but not picked again.
 */
const PLEASE_CHOOSE: Choice = { value: null, text: '-- Please choose --', disabled: true }

/**
 * The value is what gets stored, and the text is shortened because the heading above it gives the
 * context: 'Leave' and 'Leave Approved Member' both read 'Reply'. `Choice` takes any string, so a
 * misspelt action would not be caught by the compiler.
 */
const ACTIONS: Choice[] = [
  heading('-- Pending Messages -- '),
  { value: 'Approve', text: 'Approve' },
  { value: 'Reject', text: 'Reject' },
  { value: 'Leave', text: 'Reply' },
  { value: 'Edit', text: 'Edit' },
  { value: 'Hold Message', text: 'Reply and Hold' },
  heading('-- Approved Messages -- '),
  { value: 'Delete Approved Message', text: 'Delete' },
  { value: 'Leave Approved Message', text: 'Reply' },
  heading('-- Approved Members --'),
  { value: 'Delete Approved Member', text: 'Remove' },
  { value: 'Leave Approved Member', text: 'Reply' },
]

/** What can be changed in a message. */
export type StdMsgDraft = Partial<Omit<StdMsg, 'id' | 'configid'>>

/** What the fields are called in a sentence. */
export const STDMSG_NAMES: DraftNames<StdMsgDraft> = {
  title: 'title',
  action: 'action',
  body: 'text',
  edittext: 'editing',
  insert: 'place of the text',
  subjpref: 'subject prefix',
  subjsuff: 'subject suffix',
  autosend: 'way of sending',
  rarelyused: 'frequency',
  newmodstatus: 'moderation status',
  newdelstatus: 'delivery setting',
}

/** A field of the editor. A select shows its first option until it has a value. */
interface StdMsgField {
  /**
   * `id` and `configid` are not part of a draft and cannot be named here. `body` could be, but it
   * is no one-line field and `stdMsgFields` leaves it out.
   */
  name: keyof StdMsgDraft
  label: string
  options?: Choice[]
}

/** The one-line fields of the editor. With `types`, only those actions are offered. */
export function stdMsgFields(action: StdMsg['action'], types?: StdMsgAction[]): StdMsgField[] {
  // Goes into the list for the action 'Edit' alone.
  const editText: StdMsgField = {
    name: 'edittext',
    label: 'Edit Text',
    options: ['Unchanged', 'Correct Case'].map((text) => ({ value: text, text })),
  }

  // With types 'Reject' and 'Approve' the actions are the placeholder, Approve and Reject, in the
  // sequence of `ACTIONS` and not of the types. The first option of a select matters, since it
  // shows while the draft has no value: an untouched draft appears as 'Edit before send',
  // 'Frequently' and 'Unchanged', so reordering the options would change what a new message seems
  // to say.
  return [
    { name: 'title', label: 'Title' },
    {
      name: 'action',
      label: 'Action',
      options: types
        ? [PLEASE_CHOOSE, ...ACTIONS.filter(({ value }) => types.some((type) => type === value))]
        : ACTIONS,
    },
    ...(action === 'Edit' ? [editText] : []),
    {
      name: 'autosend',
      label: 'Autosend?',
      options: [
        { value: 0, text: 'Edit before send' },
        { value: 1, text: 'Send Immediately' },
      ],
    },
    {
      name: 'rarelyused',
      label: 'How often do you use this?',
      options: [
        { value: 0, text: 'Frequently' },
        { value: 1, text: 'Rarely' },
      ],
    },
    {
      name: 'newmodstatus',
      label: 'Change Moderation Status *',
      options: [
        { value: 'UNCHANGED', text: 'Unchanged' },
        { value: 'MODERATED', text: 'Moderated' },
        { value: 'DEFAULT', text: 'Group Settings' },
        { value: 'PROHIBITED', text: "Can't Post" },
        { value: 'UNMODERATED', text: 'Unmoderated' },
      ],
    },
    {
      name: 'newdelstatus',
      label: 'Change Delivery Settings *',
      options: [
        { value: 'UNCHANGED', text: 'Unchanged' },
        { value: 'DIGEST', text: 'Daily Digest' },
        { value: 'NONE', text: 'Web Only' },
        { value: 'SINGLE', text: 'Individual Emails' },
        { value: 'ANNOUNCEMENT', text: 'Special Notices' },
      ],
    },
    { name: 'subjpref', label: 'Subject Prefix' },
    { name: 'subjsuff', label: 'Subject Suffix' },
    {
      name: 'insert',
      label: 'Insert Text',
      options: [PLEASE_CHOOSE, { value: 'Top', text: 'Top' }, { value: 'Bottom', text: 'Bottom' }],
    },
  ]
}
