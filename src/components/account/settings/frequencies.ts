/** How often members can be mailed about their communities' posts. */
const FREQUENCIES = [
  { value: -1, text: 'Immediately' },
  { value: 24, text: 'Every day' },
  { value: 0, text: 'Never' },
]

/** The options, including the current frequency when another screen has set an unusual one. */
export const frequencies = (current?: number | null) =>
  typeof current !== 'number' || FREQUENCIES.some(({ value }) => value === current)
    ? FREQUENCIES
    : [...FREQUENCIES, { value: current, text: current === 1 ? 'Every hour' : `Every ${current} hours` }]
