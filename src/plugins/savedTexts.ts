import type { StateTree } from 'pinia'

/**
 * The saved state: JSON texts by their place, such as `misc/values/cakeasked`, so that tabs which change different
 * things don't overwrite each other's.
 */
export type Saved = Record<string, string>

/** The texts that are new; `undefined` where there is none any more. */
export type Changes = Record<string, string | undefined>

/** The stores with the session, drafts and choices. They are saved at once, even when storage is nearly full. */
export const FUNCTIONAL_PARTS = ['auth', 'compose', 'reply', 'misc']

export const storeOf = (place: string) => place.split('/', 1)[0]!

export const pickTexts = <Texts extends Changes>(texts: Texts, isWanted: (place: string) => boolean) =>
  Object.fromEntries(Object.entries(texts).filter(([place]) => isWanted(place))) as Texts

export const pickStores = <Texts extends Changes>(texts: Texts, ids: string[]) =>
  pickTexts(texts, (place) => ids.includes(storeOf(place)))

/** Records of other people can hold a link that signs in as them, wherever in a store they stand. */
function textOf(value: unknown): string | undefined {
  const text = JSON.stringify(value)
  // Looking at each field takes long, and hardly ever finds one.
  if (!text?.includes('"loginlink"')) return text
  return JSON.stringify(value, (name, field) => (name === 'loginlink' ? undefined : field))
}

const isRecord = (value: unknown) => !!value && typeof value === 'object' && !Array.isArray(value)

/** The texts of a store. One that holds only the server's records has a single text, which is quicker. */
export function textsOf(id: string, state: StateTree): Saved {
  const values = !FUNCTIONAL_PARTS.includes(id)
    ? [[id, state]]
    : Object.entries(state).flatMap(([name, value]) =>
        isRecord(value)
          ? Object.entries(value).map(([key, one]) => [`${id}/${name}/${key}`, one])
          : [[`${id}/${name}`, value]],
      )
  const texts = values.map(([place, value]) => [place, textOf(value)])
  return Object.fromEntries(texts.filter(([place, text]) => text && !place.endsWith('/loginlink')))
}

/** Puts texts into the state of the store that they are of. */
export function putTexts(state: StateTree, texts: Changes) {
  for (const [place, text] of Object.entries(texts)) {
    const [, name, ...rest] = place.split('/')
    const value = text && JSON.parse(text)
    const key = rest.join('/')
    if (!name) Object.assign(state, value)
    else if (!key) state[name] = value
    else if (text) (state[name] ??= {})[key] = value
    else delete state[name]?.[key]
  }
}

/** The state that the texts of one store make. */
export function stateOf(texts: Changes) {
  const state: StateTree = {}
  putTexts(state, texts)
  return state
}

/** Removals come first, since a record may take the place of a plain value. */
export function changesBetween(before: Saved, after: Saved): Changes {
  const gone = Object.keys(before).filter((place) => !(place in after))
  const changed = Object.entries(after).filter(([place, text]) => text !== before[place])
  return { ...Object.fromEntries(gone.map((place) => [place, undefined])), ...Object.fromEntries(changed) }
}

export function applyChanges(texts: Saved, changes: Changes) {
  for (const [place, text] of Object.entries(changes)) {
    if (text === undefined) delete texts[place]
    else texts[place] = text
  }
}
