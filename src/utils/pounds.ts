/** An amount of money as people write it: with pence only where there are some. */
export function pounds(amount: number | string) {
  const value = Number(amount)
  const pence = Number.isInteger(value) ? 0 : 2
  return `£${value.toLocaleString(undefined, { minimumFractionDigits: pence, maximumFractionDigits: pence })}`
}
