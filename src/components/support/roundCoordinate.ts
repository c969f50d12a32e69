/** To two decimal places, with halves going up. */
export const roundCoordinate = (degrees: number) => Math.round(degrees * 100) / 100
