/**
 * Handles a failure that nobody needs to be told of: `.catch(logFailure('No fresh counts'))`. Only an error's
 * name and message are logged, since its fields may hold what a request said.
 */
export const logFailure = (what: string) => (error: unknown) =>
  console.log(what, error instanceof Error ? String(error) : error)
