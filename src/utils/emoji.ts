// Emoji are stored as the codes of their parts: "\u{1f44d}\u{1f3fd}".
const STORED = /\\u\{([0-9a-f]{1,6})\}/gi
const TYPED = /[\p{Extended_Pictographic}\u{10000}-\u{10ffff}\u200d\ufe0f\u20e3]/gu

const HIGHEST = 0x10ffff

/** Decodes the emoji of a stored text. */
export const twem = (text?: string | null) =>
  (text ?? '').replace(STORED, (code, hex) => {
    const point = parseInt(hex, 16)
    return point <= HIGHEST ? String.fromCodePoint(point) : code
  })

/** A stored text as it is shown and edited. */
export const readable = (stored?: string | null) => twem(stored).trim()

/** Encodes the emoji of a text for storing. */
export const untwem = (text: string) =>
  text.replace(TYPED, (character) => `\\u{${character.codePointAt(0)!.toString(16)}}`)
