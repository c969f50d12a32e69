/**
 * The one door to what differs between a phone and a browser. Each step loads what it needs when it is first
 * taken; where a device has no such facility, it fails with a `PhoneError` that says so.
 */
export { clearCookies, watchApp } from './app'
export { setBadgeCount } from './badge'
export {
  addToCalendar,
  canPickContact,
  deviceId,
  findPosition,
  pickContact,
  takePhoto,
  type Contact,
} from './facilities'
export { saveFile } from './files'
export { copyText, openable, openLink, openRating, share } from './links'
export { isPhone, PhoneError, platform } from './platform'
export { startPushes, type Push, type Reply } from './pushes'
export {
  isOwnYahooSignIn,
  rememberPassword,
  signInWithApple,
  signInWithGoogle,
  signInWithYahoo,
  type AppleCredentials,
} from './signIn'
