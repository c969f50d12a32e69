/** Those of the named fields that a record has. */
export const pick = <Entry extends object, Name extends string>(record: Entry, names: readonly Name[]) =>
  Object.fromEntries(
    Object.entries(record).filter(([name]) => names.some((wanted) => wanted === name)),
  ) as Pick<Entry, Name & keyof Entry>
