const encode = (value: unknown) => encodeURIComponent(String(value ?? null))

/**
 * The text of a query. Names and values are always encoded here, so callers never do it. Lists and records
 * become one pair for each entry, one level deep; what is null or undefined is left out.
 */
export function encodeQuery(query: object): string {
  return Object.entries(query)
    .filter(([, value]) => value !== null && value !== undefined)
    .flatMap(([name, value]) =>
      typeof value === 'object'
        ? Object.entries(value).map(([key, entry]) => `${encode(`${name}[${key}]`)}=${encode(entry)}`)
        : `${encode(name)}=${encode(value)}`,
    )
    .join('&')
}
