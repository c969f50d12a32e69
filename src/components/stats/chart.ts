export interface ChartProps {
  kind: 'line' | 'bar' | 'pie'
  /** What the chart shows, for those who can't see it. */
  label: string
  /** A label and a count for each point, bar or slice. */
  rows: [string, number][]
}
