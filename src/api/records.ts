/**
 * The records of an answer. One that was asked for by itself stands under the name of its kind, a list under
 * the plural; a visitor may get neither.
 */
export function recordsOf<Entry>(answer: object, name: string, plural = `${name}s`): Entry[] {
  const { [name]: one, [plural]: many } = answer as Record<string, unknown>
  return (many ?? (one ? [one] : [])) as Entry[]
}
