/** Hours until a mail about waiting work. Unlike in a member's mail frequency, 0 is at once and -1 never. */
export const modNotifOptions = [
  { text: 'Daily', value: 24 },
  { text: 'After 12 hours', value: 12 },
  { text: 'After 4 hours', value: 4 },
  { text: 'After 2 hours', value: 2 },
  { text: 'After 1 hour', value: 1 },
  { text: 'Immediately', value: 0 },
  { text: 'Never', value: -1 },
]

/**
 * Each fallback is in hours and equals a value in `modNotifOptions`, so it has a text to show: 4
 * is 'After 4 hours' and 12 is 'After 12 hours'. A fallback without such an option would have no
 * text. It may stand in for a missing setting but not for a falsy one, because 0 is a real choice
 * and means at once. The longer wait for backup groups lets the active moderators hear first. `as
 * const` keeps the names as literal types, so they can serve as keys of the settings.
 */
export const DELAYS = [
  {
    name: 'modnotifs',
    label: 'Moderation Notifications (Active)',
    help: "For groups that you're an active mod on, we will mail you when there is moderation work to do which has been outstanding for more than a certain time. You can control the frequency or disable this here. We only mail you between 8am and 10pm.",
    fallback: 4,
  },
  {
    name: 'backupmodnotifs',
    label: 'Moderation Notifications (Backup)',
    help: "This is for groups where you're a backup mod. You'd usually set this to a higher value than the previous setting so that the active mods will get notified first.",
    fallback: 12,
  },
] as const

/** Each is on until it has been switched off. */
export const SWITCHES = [
  {
    name: 'playbeep',
    label: 'Play Beep',
    help: 'Play beep when new Tendrix work arrives.',
    on: 'Play beep',
    off: 'Stay quiet',
  },
  {
    name: 'showmod',
    label: 'Show me as a volunteer?',
    help: 'We can show members who the volunteers on a group are, to make it seem more friendly. You can choose whether we show you.',
    on: 'Show me',
    off: 'Hide me',
  },
  {
    name: 'modnotifnewsfeed',
    label: 'Email me about ZizuVivo?',
    help: 'Your members may post in the ZizuVivo, perhaps to introduce themselves, or perhaps because they have problems. Replying to these posts helps them and makes Trovana friendlier. We only mail you about communities you are an active mod on.',
    on: 'Mail me',
    off: "Don't mail",
  },
] as const
