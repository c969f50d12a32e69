import { version as installed } from '../../package.json'

export const appVersion = installed

/** The version of the members' app whose screens this one holds. */
export const memberAppVersion = '2.0.120'

const numbers = (version: string) =>
  version
    .split('.')
    .slice(0, 3)
    .map((part) => parseInt(part))

/** Whether a version is newer than this app's. A part that is not a number is ignored. */
export function versionOutOfDate(version: string, own = appVersion): boolean {
  const ours = numbers(own)
  const steps = numbers(version).map((part, i) => part - (ours[i] ?? NaN))
  return (steps.find((step) => step) ?? 0) > 0
}
