// Thousands of empty lines would push what follows out of reach.
const MOST_LINES = 50

/** The part of a text that is shown before "Read more" is pressed. Emoji are pairs that are not cut in two. */
export const foldText = (text: string, max: number) =>
  [...text.split('\n', MOST_LINES).join('\n')].slice(0, max).join('')
