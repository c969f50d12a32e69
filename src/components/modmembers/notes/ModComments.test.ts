/*
 * Mounts a member's notes with faked requests and works them as a moderator would: unfolding,
 * editing, saving and deleting. The dialog is reached through the document, and the mocks are
 * changed midway to stand for what the server says after a step.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import type { Comment } from '@/records/comment'
import type { Message } from '@/records/message'
import { useMessagesStore } from '@/store/messages'
import ModComments from './ModComments.vue'
import { lost, press, showModerator } from '@/testing/screens'

const date = '2024-03-04T10:00:00Z'
const note = (id: number, groupid: number | null, text: string): Comment => ({
  id,
  groupid,
  date,
  reviewed: date,
  flag: false,
  user11: text,
})

/**
 * The note on community 1 is the moderator's own and stands second here, so showing it first
 * proves the sorting. The one without a community is folded away with the others.
 */
const notes = [note(1, 5, 'From far away'), note(2, 1, 'From Ashcombe'), note(3, null, 'From nowhere')]
const oscar = { id: 8, displayname: 'Oscar Finch', comments: notes }

const group = { fetch: vi.fn() }
const user = { fetch: vi.fn() }
const comment = { save: vi.fn(), del: vi.fn() }

// The mocks are shared, so an answer that one test has set must be put back before the next.
beforeEach(() => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  group.fetch.mockResolvedValue({ id: 5, nameshort: 'Eastmoor', namedisplay: 'Eastmoor Trovana' })
  user.fetch.mockResolvedValue(oscar)
  comment.save.mockResolvedValue(undefined)
  comment.del.mockResolvedValue(undefined)
})

const show = () => showModerator(ModComments, { user: oscar }, { group, user, comment })
/**
 * Looked up at each use, because closing and opening the dialog can replace the field.
 */
const field = () => document.querySelector<HTMLInputElement>('.modal input')!

async function type(text: string) {
  field().value = text
  // Setting the value alone tells Vue nothing; the model follows the event.
  field().dispatchEvent(new Event('input', { bubbles: true }))
  await nextTick()
}

it("puts one's own community first, and names the others once they are known", async () => {
  const part = show()
  expect(part.text()).toContain('From Ashcombe')
  expect(part.text()).not.toContain('From far away')
  await press('Show 2 more notes')
  expect(part.text()).toContain('on Eastmoor Trovana')
  // Notes of other communities are not one's to change.
  expect(part.findAll('button').filter((button) => button.text() === 'Edit')).toHaveLength(1)
  await press('Hide notes')
  expect(part.text()).not.toContain('From far away')
})

it('forgets what was typed into a note that is closed, and keeps it when saving fails', async () => {
  const part = show()
  await press('Edit')
  await type('Typed')
  await press('Close')
  expect(part.text()).not.toContain('Typed')
  await press('Edit')
  // The first field is `user1`, which is empty in this note, as its text is in `user11`.
  expect(field().value).toBe('')

  comment.save.mockRejectedValue(lost)
  await type('Typed')
  await press('Save')
  // The text stays in the dialog for another try, while the card still shows the note as it was.
  expect(field().value).toBe('Typed')
  expect(part.text()).not.toContain('Typed')
})

it('shows a changed note on the other posts of the same person', async () => {
  show()
  const messages = useMessagesStore()
  // A post by the same person that isn't on the screen: saving must renew its copy of the member
  // too.
  messages.list[101] = { id: 101, fromuser: oscar } as Message
  await press('Edit')
  await type('Always late')
  // Changed only now, so that the reading after the save brings the new note.
  user.fetch.mockResolvedValue({ ...oscar, comments: [{ ...notes[1], user1: 'Always late' }] })
  await press('Save')
  // The untouched `user11` must be sent along with the new line.
  expect(comment.save.mock.lastCall![0]).toMatchObject({ ...notes[1], user1: 'Always late' })
  expect(messages.list[101].fromuser).toMatchObject({ comments: [{ id: 2, user1: 'Always late' }] })
})

it('takes a deleted note away although the member cannot be read again', async () => {
  const part = show()
  await press('Delete')
  expect(comment.del).not.toHaveBeenCalled()
  // One reading succeeds and all later ones fail, so the note can't vanish by way of a fresh
  // record.
  user.fetch.mockResolvedValueOnce(oscar).mockRejectedValue(lost)
  await press('Confirm')
  expect(comment.del).toHaveBeenCalledWith(2)
  expect(part.text()).not.toContain('From Ashcombe')
})
