export interface ChartProps {
  kind: 'line' | 'area' | 'bar' | 'pie'
  /** Describes the chart for screen readers. */
  label: string
  /** A label and a count for each point, bar or slice. */
  rows: [string, number][]
  /** The labels are dates: points stand as far apart as their dates, and the axis names months. */
  dated?: boolean
  /** Names of theme colours, such as `--brand`: one for each slice, or one for the whole series. */
  colours?: string[]
  /** In pixels. */
  height?: number
  /** Drawn at once and without animation, so that it is complete whenever the page is printed. */
  printable?: boolean
}

/** Each row's share of the total, in whole per cent. */
export function percentagesOf(rows: ChartProps['rows']) {
  const total = rows.reduce((sum, [, count]) => sum + count, 0)
  return rows.map(([, count]) => Math.round((100 * count) / total))
}
