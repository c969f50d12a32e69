/** Runs a step when no other tab is at one of that name. */
export const inTurn = <Result>(name: string, step: () => Promise<Result>): Promise<Result> =>
  navigator.locks?.request(name, step) ?? step()
