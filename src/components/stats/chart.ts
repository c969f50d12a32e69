export interface ChartProps {
  kind: 'line' | 'bar' | 'pie'
  /** Describes the chart for screen readers. */
  label: string
  /** A label and a count for each point, bar or slice. */
  rows: [string, number][]
}
