import { shallowReactive } from 'vue'

export type Nudge = 'give' | 'find'

const SHOWN_FOR_MS = 5000

const WORDS: Record<Nudge, string[]> = {
  give: ['offer', 'giving away', 'does anyone want', 'collection from', 'collection only'],
  find: [
    'wanted',
    'wanting',
    'requesting',
    'looking for',
    'has anybody got',
    'has anyone got',
    'does anyone have',
    'i really need',
    'if anyone has',
  ],
}

/** Points somebody whose text sounds like an OFFER or a WANTED at the button for it, once for each. */
export function useNudge() {
  const nudging = shallowReactive(new Set<Nudge>())
  const unused = new Set<Nudge>(['give', 'find'])

  function check(text: string) {
    const lowerCase = text.toLowerCase()
    for (const nudge of unused) {
      if (!WORDS[nudge].some((word) => lowerCase.includes(word))) continue
      unused.delete(nudge)
      nudging.add(nudge)
      setTimeout(() => nudging.delete(nudge), SHOWN_FOR_MS)
    }
  }

  return { nudging, check }
}
