type Fields = Record<string, unknown>

const fieldsOf = (value: unknown): Fields => (value && typeof value === 'object' ? (value as Fields) : {})

export const getDeep = (record: object, path: string[]) =>
  path.reduce<unknown>((value, field) => fieldsOf(value)[field], record)

/** A copy of the record with a value at the path. Objects that are missing on the way are created. */
export function setDeep(record: unknown, [field, ...rest]: string[], value: unknown): Fields {
  const fields = fieldsOf(record)
  return { ...fields, [field!]: rest.length ? setDeep(fields[field!], rest, value) : value }
}

/** Settings in which one part is as usual while nothing is stored of it. */
export function inForce(settings: unknown, usual?: [part: string, inForce: object]): Fields {
  const fields = fieldsOf(settings)
  return usual ? { ...fields, [usual[0]]: fields[usual[0]] ?? usual[1] } : fields
}

/** The server stores a flag as true or false, as a number, or as the text of a number. */
export const isOn = (flag: unknown) => flag === true || !!parseInt(String(flag))
