const KEY = 'rateappnotagain'

/** Whether somebody wants no more requests to rate the app. It stays on the device, whoever signs in. */
export const rateAppDeclined = {
  set: () => localStorage.setItem(KEY, 'true'),
  clear: () => localStorage.removeItem(KEY),
}
