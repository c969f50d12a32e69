import { useConfirm } from '@/composables/useConfirm'
import { useDecision } from '@/composables/useDecision'
import type { NewsItem } from '@/records/newsfeed'
import { useNewsfeedStore } from '@/store/newsfeed'
import { isRemoved } from './newsItems'

const factsOf = ({ id, message }: NewsItem) => ({ id, message })

/**
 * Returns a function that deletes or publishes a thread or a reply, after a question if there is one. It does nothing
 * to a text that somebody has changed since the press. `run` is that of `useChange`.
 */
export function useNewsDecision(
  noun: 'thread' | 'reply',
  item: () => NewsItem,
  run: (step: () => unknown) => Promise<boolean>,
) {
  const store = useNewsfeedStore()
  const { confirm } = useConfirm()
  const { decide, accept } = useDecision({
    noun,
    names: { message: 'text' },
    shown: () => factsOf(item()),
    async read() {
      const current = await store.fetch({ id: item().id })
      return current && !isRemoved(current) ? factsOf(current) : undefined
    },
  })

  return async function act(step: () => Promise<unknown>, question?: string) {
    // Whatever the item has said before, this is the text that the person has in front of them.
    const facts = factsOf(item())
    accept(() => facts)
    if (!question || (await confirm({ title: question, danger: true }))) await run(() => decide(step))
  }
}
