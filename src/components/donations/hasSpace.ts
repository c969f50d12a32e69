/** Full names, addresses and postcodes all have a space between their parts. */
export const hasSpace = (text?: string | null) => /\S\s+\S/.test(text ?? '')
