/*
 * Runs the merge twice on one draft, with the stored post changed in between as if the first save
 * had arrived.
 */
import { expect, it } from 'vitest'
import type { Message } from '@/records/message'
import { settle, showModerator } from '@/testing/screens'
import { draftOf } from './postDraft'
import { useMerging } from './useMerging'

const post = (textbody: string) => ({ type: 'Offer', subject: 'OFFER: Lamp (Town)', textbody }) as Message

it.each([
  ['changes it again', 'Works very well'],
  ['puts the old text back', 'Works'],
])(
  'takes an earlier try, whose answer was lost, for no change of others when somebody %s',
  async (_, next) => {
    let stored = post('Works')
    let merge!: ReturnType<typeof useMerging>
    const host = { render: () => null, setup: () => void (merge = useMerging()) }
    showModerator(host, {}, { message: { fetch: async () => stored } })
    const before = draftOf(stored)
    await merge(101, before, { ...before, textbody: 'Works well' })
    stored = post('Works well')

    // This must be the same `before` object as in the first call, since merge looks up the earlier
    // try by it.
    const again = merge(101, before, { ...before, textbody: next })
    await settle()
    // Looked for before the result is awaited, because an open question would keep merge pending.
    expect(document.querySelector('[role=dialog]')).toBeNull()
    expect((await again)?.merged.textbody).toBe(next)
  },
)
