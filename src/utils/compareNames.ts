/** Alphabetical order, whatever the case. */
export const compareNames = (a?: string | null, b?: string | null) =>
  (a ?? '').toLowerCase().localeCompare((b ?? '').toLowerCase())
