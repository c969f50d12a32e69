/*
 * Tells a suggestion field how to look up authorities and how to read the answer.
 */
import { apiAddress } from '@/api/http'
import { readAnswer } from '@/api/readAnswer'
import type { SuggestionService } from '@/components/widgets/form/useSuggestions'
import type { Authority } from '@/records/statistics'

export type FoundAuthority = Pick<Authority, 'id' | 'name'>

const MAX_SUGGESTIONS = 5

export const authoritySearch: SuggestionService<FoundAuthority> = {
  url: apiAddress('/authority'),
  param: 'search',
  min: 3,
  // Takes the first five before dropping entries that are null or nameless, so fewer than five can
  // remain. A missing list counts as empty.
  process: (answer: { authorities?: (Partial<FoundAuthority> | null)[] | null }) =>
    (readAnswer(answer).authorities ?? [])
      .slice(0, MAX_SUGGESTIONS)
      .filter((entry): entry is FoundAuthority => !!entry?.name),
}
