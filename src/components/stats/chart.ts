export interface ChartProps {
  kind: 'line' | 'area' | 'bar' | 'pie'
  /** Describes the chart for screen readers. */
  label: string
  /** A label and a count for each point, bar or slice. */
  rows: [string, number][]
  /** Names of theme colours, such as `--brand`: one for each slice, or one for the whole series. */
  colours?: string[]
  /** In pixels. */
  height?: number
}
