/**
 * The entry point for all that differs between a phone and a browser. Each function loads its plugin on first
 * use, and throws a `PhoneError` where the device lacks the feature.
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
export { deleteSavedFiles, saveFile } from './files'
export { canShare, copyText, isExpectedLeave, leave, openLink, openRating, share } from './links'
export { isPhone, PhoneError, platform } from './platform'
export { startPushes, type Push, type Reply } from './pushes'
export {
  NO_APPLE_TOKEN,
  isOwnYahooSignIn,
  rememberPassword,
  signInWithApple,
  signInWithGoogle,
  signInWithYahoo,
} from './signIn'
