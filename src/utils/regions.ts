/** The regions that a community can belong to, as the options of a select. */
export const REGIONS = [
  { text: 'East', value: 'East' },
  { text: 'London', value: 'London' },
  { text: 'Midlands West', value: 'West Midlands' },
  { text: 'Midlands East', value: 'East Midlands' },
  { text: 'North East', value: 'North East' },
  { text: 'North West', value: 'North West' },
  { text: 'Northern Ireland', value: 'Northern Ireland' },
  { text: 'South East', value: 'South East' },
  { text: 'South West', value: 'South West' },
  { text: 'Wales', value: 'Wales' },
  { text: 'Yorkshire and the Humber', value: 'Yorkshire and the Humber' },
  { text: 'Scotland', value: 'Scotland' },
]
