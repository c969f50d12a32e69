/** The files that people can print, in each language. */
export const PRINTABLES = {
  English: {
    posters: [
      { size: 'A4', file: 'A4' },
      { size: 'A5', file: 'A5' },
    ],
    businessCard: 'TrovanaBusinessCardSmall',
  },
  Welsh: {
    posters: [
      { size: 'A4', file: 'A4Welsh' },
      { size: 'A5', file: 'A5Welsh' },
      { size: 'A5 x 2', file: 'A5x2Welsh' },
    ],
    businessCard: 'TrovanaBusinessCardSmallWelsh',
  },
}

/**
 * Taken from the keys of the table, so a language added there is accepted here too, with no second
 * list to keep in step.
 */
export type Language = keyof typeof PRINTABLES
