const POUNDS = /^(\d*|[1-9]\d{0,2}(,\d{3})+)(\.\d{1,2}0*)?$/

/** Reads a positive amount in pounds and whole pence, with or without thousands commas. Anything else is no amount. */
export function parseAmount(text: string): number | undefined {
  const amount = POUNDS.test(text.trim()) ? Number(text.replaceAll(',', '')) : 0
  return amount > 0 ? amount : undefined
}
