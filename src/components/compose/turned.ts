import { shallowReactive } from 'vue'

const started = Date.now()
const turned = shallowReactive(new Map<number, number>())

/**
 * Where to read a photo from. One that is turned keeps its address, so the browser must be told to look again:
 * when it was turned here, and once after each start of the app, since others turn photos too.
 */
export const freshAddress = (id: number, address: string) => `${address}?${turned.get(id) ?? started}`

export const photoTurned = (id: number) => turned.set(id, Date.now())
