// Safari ends a composition before the key that confirms it, and marks that key only by this code.
const COMPOSING = 229

/** Whether a key press belongs to the keyboard's own composition of a word. */
export const isComposing = (event: KeyboardEvent) => event.isComposing || event.keyCode === COMPOSING
