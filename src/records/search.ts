/** Something that a member has looked for, and may look for again. */
export interface SavedSearch {
  id: number
  term: string
  daysago: number
}
