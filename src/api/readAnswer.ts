// A server may send numbers and flags as text, such as "12" and "0". These are the fields that the app reads as
// numbers. Other texts stay as they came, such as phone numbers and the ids of other networks.

const words = (text: string) => text.trim().split(/\s+/)

const IDS = words(`
  affiliationconfirmedby bannedby bymailid byuserid chatid configid createdby deletedby fromuser groupid heldby
  hiddenby id interacted lastmsgseen lastuserid membershipid msgid newsfeedid newuser parentid ratee rater refchatid
  refmsgid refmsgids replyto sameip threadhead touser uid uids userid`)

const FLAGS = words(`
  active autorepost autorepostsdisable autosend banned bouncing canedit canmodify canrepost chatread closed coloursubj
  deleted donor error eventsallowed expired flag gap hidden inactive inuse isdraft liked loved mailedtoall mentored
  microvolunteering mine newsletter newsletterreviewed newslettersallowed onhere onlovejunk onmap ontn ourdomain ours
  past preferred promised promisedtome protected public publish rarelyused refreshed relevantallowed replyexpected
  replyreceived repost reviewed reviewrejected reviewrequired sameasnext seen seenbyall successful supporter unfollowed
  valid visible volunteeringallowed warning`)

const COUNTS = words(`
  Down Offer Up Wanted activemodcount availableinitially availablenow backupmodsactive backupownersactive clicks
  collected count daysago emailfrequency expectedreplies expectedreply infront likes loves membercount minutes modcount
  modemails modmails mods newmembers newmessages none offers openage openoffers openposts openwanteds posts
  promisecount reached recentautoapproves replies repliesoffer replieswanted replycount replytime ret score_negative
  score_positive secondsago showjoin unseen unseencount views wanteds`)

const WORK = words(`
  chatreview chatreviewother editreview giftaid happiness newsletterstories newtopics notifications pending
  pendingadmins pendingevents pendingother pendingvolunteering pendingvolunteerings popularposts relatedmembers
  socialactions spammembers spammerpendingadd spammerpendingremove stories total unreadtopics`)

const MEASURES = words(`
  GrossAmount activedistance altlat altlng approxweight cpc fromlat fromlng lat lng milesaway nelat nelng overlap
  raised recentautoapprovespercent swlat swlng target tolat tolng`)

// Characters for the direction of writing would turn round what stands beside a name, such as an id.
const NAMES = words(`
  displayname firstname fullname headline item lastname name nickname raterdisplayname rateedisplayname subject title`)
const DIRECTIONS = /\p{Bidi_Control}/gu

/** What is read in one kind of record. */
interface Shape {
  numbers: Set<string>
  /** Short texts of strangers, which are shown in the middle of others. */
  names?: Set<string>
  /** The records inside it. Those without a shape are left alone. */
  records: (field: string) => Shape | undefined
}

const shape = (numbers: string[], records: Record<string, Shape> = {}): Shape => {
  const shapes = new Map(Object.entries(records))
  return { numbers: new Set(numbers), records: (field) => shapes.get(field) }
}

const NOTHING = shape([])

const ANY: Shape = {
  numbers: new Set([...IDS, ...FLAGS, ...COUNTS, ...WORK, ...MEASURES]),
  names: new Set(NAMES),
  records: (field) => SPECIAL.get(field) ?? ANY,
}

// In notes, fields of these names hold text.
const PAIR: Shape = { ...ANY, numbers: new Set([...ANY.numbers, 'user1', 'user2']) }

// Settings are sent back whole, and those that the app doesn't know must come back as they were.
const SETTINGS = shape(
  words(`
    active autorepostsdisable backupmodnotifs closed communityevents configid emailfrequency engagement eventsallowed
    hidesupporter modcake modnotifnewsfeed modnotifs notificationmails playbeep showmod simple useprofile volunteering
    volunteeringallowed`),
  {
    duplicates: shape(['check', 'offer', 'wanted']),
    mylocation: ANY,
    notifications: shape(['app', 'email', 'emailmine', 'facebook', 'push']),
    reposts: shape(['max', 'offer', 'wanted']),
  },
)

const SPECIAL = new Map(
  Object.entries({
    chatroom: PAIR,
    chatrooms: PAIR,
    context: NOTHING,
    logcontext: NOTHING,
    // The social network's own ids stay text.
    facebook: shape(['uid', 'valid']),
    mysettings: SETTINGS,
    persistent: NOTHING,
    settings: SETTINGS,
    trysts: PAIR,
  }),
)

// Longer ones would lose digits.
const NUMBER = /^-?\d{1,15}(\.\d+)?$/

function read(value: unknown, field: string, shape: Shape): unknown {
  if (typeof value === 'string') {
    if (shape.names?.has(field)) return value.replace(DIRECTIONS, '')
    return shape.numbers.has(field) && NUMBER.test(value) ? Number(value) : value
  }
  if (typeof value !== 'object' || !value) return value
  if (Array.isArray(value)) {
    // A copy of each list would take several times as long.
    for (let i = 0; i < value.length; i++) value[i] = read(value[i], field, shape)
    return value
  }
  const inner = shape.records(field)
  const record = value as Record<string, unknown>
  if (inner) for (const name in record) record[name] = read(record[name], name, inner)
  return value
}

/** Changes an answer in place, and returns it. */
export const readAnswer = <Answer>(answer: Answer) => read(answer, '', ANY) as Answer
