/*
 * Mounts the log entry component with one made-up entry at a time and checks what a moderator
 * reads there. The first table compares the whole sentence about what happened, the second the
 * person an entry is listed under and the icon beside the name. Both name the entry by type and
 * subtype in one string and add only the fields that matter for the case.
 */
import { expect, it } from 'vitest'
import { showModerator } from '@/testing/screens'
import ModLog from './ModLog.vue'

/**
 * The two people need different ids, because an entry counts as done by somebody else only when
 * the ids of user and byuser differ.
 */
const mel = { id: 5, displayname: 'Mel', systemrole: 'User' }
const mo = { id: 1, displayname: 'Mo', systemrole: 'Moderator' }
const group = { id: 70, nameshort: 'Elm', namedisplay: 'Elm Trovana' }
const message = { id: 9, type: 'Offer', subject: 'Lamp' }
const post = { msgid: 9, message }
const stdmsg = { id: 2, title: 'No selling' }

/**
 * Splits the kind at its space, so 'Group Joined' becomes type 'Group' and subtype 'Joined'. The
 * fields are spread last and would win over the defaults before them.
 */
function show(kind: string, fields: object) {
  const [type, subtype] = kind.split(' ')
  return showModerator(ModLog, {
    log: { id: 1, timestamp: '2024-03-04T09:00:00Z', type, subtype, ...fields },
  })
}

// An empty sentence is expected for a posting status without its group and for an unknown type,
// while an unknown subtype of a known type is spelled out.
it.each([
  [
    'Group Joined',
    { user: mel, byuser: mo, group, text: 'Manual' },
    'Joined Elm (added by Mo 1) Clicked on Join button',
  ],
  ['Group Left', { user: mel, byuser: mel, group, text: 'by mail' }, 'Left Elm'],
  ['Group Left', { user: mel, byuser: mo, group, text: 'by mail' }, 'Removed member Mel 5 from Elm by mail'],
  [
    'Group Edit',
    { groupid: 70, byuser: { ...mo, memberof: [{ ...group, nameshort: '' }] } },
    'Edited group settings for Elm Trovana',
  ],
  ['Group Edit', { groupid: 70, user: null }, 'Edited group settings'],
  [
    'Message Received',
    {
      msgid: 9,
      text: 'x',
      message: { ...message, sourceheader: 'Yahoo-Web', groups: [{ ...group, collection: 'Pending' }] },
    },
    'Posted 9 Lamp to Elm via Web currently Pending',
  ],
  [
    'Message Received',
    { message: { ...message, type: 'Other', envelopeto: 'a@b.test' } },
    'Emailed Lamp to a@b.test',
  ],
  [
    'Message Rejected',
    { ...post, text: 'Sorry', stdmsg, group, user: mel },
    'Rejected 9 Lamp with Sorry using No selling on Elm from Mel 5',
  ],
  ['Message Hold', { msgid: 9, group }, 'Held 9 (no info available)'],
  ['Message Hold', { msgid: 9, message: { ...message, subject: null } }, 'Held 9 (Blank subject line)'],
  ['Message Replied', { ...post, stdmsg }, 'Modmail sent'],
  ['Message Replied', { text: 'Size?' }, 'Modmail sent with Size? using mail'],
  ['User OurPostingStatus', { group, text: 'UNMODERATED' }, 'Set Posting Status to Unmoderated on Elm'],
  ['User OurPostingStatus', { groupid: 70, text: 'MODERATED' }, ''],
  ['User Deleted', { user: mel, text: 'moved' }, 'User left platform (moved) Mel 5'],
  ['User Suspect', { user: mel, text: '<b>spam</b>' }, 'Flagged Mel 5: <b>spam</b>'],
  ['User Teleported', {}, 'Unknown log type User subtype Teleported'],
  ['Planet Created', {}, ''],
])('words a %s entry (%#)', (kind, fields, sentence) => {
  // Runs of whitespace count as one space, so the rows can be written as a reader sees them.
  expect(show(kind, fields).get('.action').text().replace(/\s+/g, ' ')).toBe(sentence)
})

// The rows cover three sources in turn: the member who was added, the moderator who removed
// somebody, and the sender of a message when the entry has neither user nor byuser.
it.each([
  ['Group Joined', { user: mel, byuser: mo }, 'Mel', 'User'],
  ['Group Left', { user: mel, byuser: mo }, 'Mo', 'Mod'],
  ['Message Hold', { message: { ...message, fromuser: { id: 8, displayname: 'Sam' } } }, 'Sam', 'User'],
])(
  'lists a %s entry under the right person, with a crown only for moderators',
  (kind, fields, name, icon) => {
    const cell = show(kind, fields).get('.time + div')
    expect(cell.text()).toContain(name)
    expect(cell.get('[title]').attributes('title')).toBe(icon)
  },
)
