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

/** What may be left on the device while nobody is signed in: the accounts used there, and what a visitor is writing. */
export const VISITOR_PARTS = ['auth', 'compose', 'reply']

export const storeOf = (place: string) => place.split('/', 1)[0]!

export const pickTexts = <Texts extends Changes>(texts: Texts, isWanted: (place: string) => boolean) =>
  Object.fromEntries(Object.entries(texts).filter(([place]) => isWanted(place))) as Texts

export const pickStores = <Texts extends Changes>(texts: Texts, ids: string[]) =>
  pickTexts(texts, (place) => ids.includes(storeOf(place)))

export const storesIn = (texts: Changes) => new Set(Object.keys(texts).map(storeOf))

/** What tabs change only as a whole, since a mixture of two would be wrong. */
const WHOLE = ['compose/postcode']

/** Records of other people can hold a link that signs in as them, wherever in a store they stand. */
function textOf(value: unknown): string | undefined {
  const text = JSON.stringify(value)
  // Looking at each field takes long, and hardly ever finds one.
  if (!text?.includes('"loginlink"')) return text
  return JSON.stringify(value, (name, field) => (name === 'loginlink' ? undefined : field))
}

const isRecord = (value: unknown): value is StateTree =>
  !!value && typeof value === 'object' && !Array.isArray(value)

/** The texts of a store. One that holds only the server's records has a single text, which is quicker. */
export function textsOf(id: string, state: StateTree): Saved {
  const texts: Saved = {}
  function add(place: string, value: unknown) {
    const text = textOf(value)
    if (text && !place.endsWith('/loginlink')) texts[place] = text
  }

  if (!FUNCTIONAL_PARTS.includes(id)) add(id, state)
  else {
    for (const [name, value] of Object.entries(state)) {
      const isDivided = isRecord(value) && !WHOLE.includes(`${id}/${name}`)
      add(`${id}/${name}`, isDivided ? {} : value)
      if (isDivided) for (const key of Object.keys(value)) add(`${id}/${name}/${key}`, value[key])
    }
  }
  return texts
}

/**
 * Puts texts into the state of the store that they are of. What a record holds besides stays. What has no text any more
 * becomes as it was at the start.
 */
export function putTexts(state: StateTree, texts: Changes, initial: StateTree = {}) {
  for (const [place, text] of Object.entries(texts)) {
    const [, name, ...rest] = place.split('/')
    const value = text && JSON.parse(text)
    const key = rest.join('/')
    if (!name) Object.assign(state, value)
    else if (key && text) (state[name] ??= {})[key] = value
    else if (key) delete state[name]?.[key]
    else if (text === '{}') state[name] ||= {}
    else state[name] = text ? value : initial[name]
  }
}

/** The state that the texts of one store make. */
export function stateOf(texts: Changes) {
  const state: StateTree = {}
  putTexts(state, texts)
  return state
}

export function changesBetween(before: Saved, after: Saved): Changes {
  const places = Object.keys({ ...before, ...after }).filter((place) => before[place] !== after[place])
  return Object.fromEntries(places.map((place) => [place, after[place]]))
}

export function applyChanges(texts: Saved, changes: Changes) {
  for (const [place, text] of Object.entries(changes)) {
    if (text === undefined) delete texts[place]
    else texts[place] = text
  }
}
