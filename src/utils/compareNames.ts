/** Alphabetical order, whatever the case. */
export const compareNames = (a: string, b: string) => a.toLowerCase().localeCompare(b.toLowerCase())
