import { dayjs } from '@/utils/dates'

export interface ChartProps {
  kind: 'line' | 'area' | 'bar' | 'pie'
  /** Describes the chart for screen readers. */
  label: string
  /** A label and a count for each point, bar or slice. */
  rows: [string, number][]
  /** The labels are dates: points stand as far apart as their dates, and the axis names months or days. */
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

/** Where an axis of these times is labelled: at the start of each month, or at each day if that gives only one label. */
export function dateTicks(times: number[]) {
  const [first, last] = [Math.min(...times), Math.max(...times)]

  function startsOf(unit: 'month' | 'day') {
    const starts: number[] = []
    for (let start = dayjs(first).startOf(unit); +start <= last; start = start.add(1, unit)) {
      if (+start >= first) starts.push(+start)
    }
    return starts
  }

  const months = startsOf('month')
  return months.length > 1
    ? { values: months, format: 'MMM YYYY' }
    : { values: startsOf('day'), format: 'D MMM' }
}
