/** Runs a step once no other tab is running one of the same name. */
export const inTurn = <Result>(name: string, step: () => Promise<Result>): Promise<Result> =>
  navigator.locks?.request(name, step) ?? step()
