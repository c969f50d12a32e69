/** Returns what is wrong with a value, or nothing. An empty text marks the field without a message. */
export type Rule<Value = string> = (value: Value) => string | undefined

export const rule =
  <Value = string>(isValid: (value: Value) => boolean, message: string): Rule<Value> =>
  (value) =>
    isValid(value) ? undefined : message

export const isBlank = (value: unknown) =>
  value === null || value === undefined || value === false || String(value).trim() === ''

export const required = (message = '') => rule<unknown>((value) => !isBlank(value), message)

// The rules below accept an empty text: `required` decides whether a field may be left out.

export const matches = (pattern: RegExp, message: string) =>
  rule((text) => !text || pattern.test(text), message)

export const minLength = (min: number, message = `Please write at least ${min} characters.`) =>
  rule((text) => !text || text.trim().length >= min, message)

export const maxLength = (max: number, message = `Max length is ${max}`) =>
  rule((text) => text.length <= max, message)

export const emailAddress = (message: string) =>
  matches(/^\s*[^\s@,;<>]+@([^\s@.,;<>]+\.)+[^\s@.,;<>]{2,}\s*$/, message)

export const firstError = <Value>(rules: Rule<Value>[], value: Value) =>
  rules.map((check) => check(value)).find((message) => message !== undefined)
