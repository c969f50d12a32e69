const POUNDS = /^-?(?=\.?\d)(\d*|[1-9]\d{0,2}(,\d{3})+)(\.\d{1,2}0*)?$/

/** Reads an amount in pounds and whole pence, with or without thousands commas. A refund is below zero. */
export function parseAmount(text: string): number | undefined {
  return POUNDS.test(text.trim()) ? Number(text.replaceAll(',', '')) : undefined
}
