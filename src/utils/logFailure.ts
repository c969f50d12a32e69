/**
 * Handles a failure that nobody needs to be told of: `.catch(logFailure('No fresh counts'))`. Only an error's
 * name is logged, since the rest may hold what a request said.
 */
export const logFailure = (what: string) => (error: unknown) =>
  console.log(what, error instanceof Error ? error.name : error)
