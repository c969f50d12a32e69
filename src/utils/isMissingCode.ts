/** Whether an error says that the code of a page, dialog or component didn't load. Each browser has its own words. */
export const isMissingCode = (error: unknown) => error instanceof TypeError && /\bimport/i.test(error.message)
