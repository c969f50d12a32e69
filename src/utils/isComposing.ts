const COMPOSING = 229

/**
 * Whether a key press belongs to an input method, as the Enter that confirms a Chinese or Japanese word. `event.isComposing`
 * doesn't tell: it is also set for the Enter of an Android phone, whose keyboard composes every word, and not set in Safari.
 */
export const isComposing = (event: KeyboardEvent) => event.keyCode === COMPOSING
