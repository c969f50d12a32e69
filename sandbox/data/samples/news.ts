// Sample newsfeed threads and notifications.
import { ago, FIRST_GENERATED, generate, type Age } from '../network'
import { news, notifications, type StoredNews, type StoredNotification } from '../news'
import { photo } from '../posts'

/**
 * Builds newsfeed threads with their replies, and the notifications that point at them. thread
 * fills in an entry, and reply calls it with a thread head worked out from the reply's own id, so
 * ids carry meaning here and cannot be chosen freely. Ages become dates when the seeded functions
 * run. User 99 has no entry in members.ts, which adds people 7 to 35.
 */
const GONE = 99

/**
 * A thread is its own head and answers nothing. reply overrides both through more, which is why
 * more must be spread last. An undefined in it wins too: the alert, thread 7, loses the default
 * group 1 that way.
 */
function thread(
  id: number,
  userid: number,
  age: Age,
  message: string | null,
  more: Partial<StoredNews> = {},
): StoredNews {
  // lovedby and unfollowedby are new lists for each entry, so a change to one entry's list does
  // not reach the others.
  return {
    id,
    userid,
    message,
    type: 'Message',
    added: ago(age),
    groupid: 1,
    threadhead: id,
    replyto: null,
    lovedby: [],
    unfollowedby: [],
    ...more,
  }
}

/** A reply's id names its thread: 201 and 202 belong to thread 2. */
const reply = (
  id: number,
  replyto: number,
  userid: number,
  age: Age,
  message: string | null,
  more: Partial<StoredNews> = {},
) => thread(id, userid, age, message, { threadhead: Math.floor(id / 100), replyto, ...more })

/**
 * Thread 8 carries this as JSON in its message. The message of thread 9 is cut off in the middle,
 * so JSON.parse would throw on it. Notification 10 repeats the name as its noticeboard and points
 * at thread 8.
 */
const POSTER = {
  title: 'Village green',
  name: 'Village green',
  description: 'Beside the phone box.',
  lat: 52.5,
  lng: -1.5,
}

/**
 * Ten paragraphs with a blank line between them, the whole text of thread 15.
 */
const LONG = [
  'We emptied my aunt’s house last month, and I want to thank everybody who came.',
  'The wardrobe went to a young couple in Mill Lane who carried it home on a handcart, through the rain, laughing all the way.',
  'Her sewing machine is in the school now, and twelve children have already made bags on it.',
  'The piano took six people, two planks and most of a Sunday. It stands in the church hall and sounds better than it has for years.',
  'What nobody wanted at first were the jars. Aunt Edie kept every jar she ever emptied, four hundred and eleven of them, washed and sorted by size.',
  'Then Priya wrote that she makes chutney for the whole allotment, and by the evening there was not one left.',
  'I found a note in the last one. It said: "This will come in useful to somebody."',
  'She was right. She mostly was. Nothing of hers has gone to waste, and I have met more neighbours in these four weeks than in the eleven years before.',
  'If you have a house to empty one day, do not order a skip. Write here first, put the kettle on, and leave the door open.',
  'The cat is staying with me.',
].join('\n\n')

/**
 * Threads 1 to 18 run from newest to oldest. A reply's id is its thread's id times 100 plus a
 * place: 1104 / 100 rounds down to 11, so it belongs to thread 11. Places stop at 99, since one
 * more would fall to the next thread. Replies to replies keep the same head: 103 answers 102,
 * which answers 101, and all three have head 1.
 */
const special = (): StoredNews[] => [
  thread(1, 9, { minutes: 40 }, 'Does anybody know who mends bicycles near the station?', {
    lovedby: [5, 25],
  }),
  reply(101, 1, 25, { minutes: 35 }, 'The repair café does, every first Saturday.', { lovedby: [9] }),
  reply(102, 101, 9, { minutes: 30 }, 'Oh good, I will take it there \\u{1f6b2}'),
  reply(103, 102, 25, { minutes: 28 }, 'Come early, there is always a queue.'),
  reply(104, 1, 22, { minutes: 20 }, 'I sell bicycles, message me', {
    deleted: ago({ minutes: 18 }),
    deletedby: 1,
  }),
  reply(105, 1, 5, { minutes: 15 }, 'Or ask Mr Webb in Church Road, he does it for a cup of tea.'),
  thread(2, 5, { hours: 2 }, 'Our swap shelf is finished! Help yourselves.', {
    image: photo(1801, 'Swap shelf'),
    lovedby: [9, 10, 25],
  }),
  reply(201, 2, 9, { hours: 1 }, 'It looks wonderful.'),
  thread(3, 25, { hours: 4 }, 'I am Wendy, I knit, and I have two grandsons who grow out of everything.', {
    type: 'AboutMe',
  }),
  thread(4, 9, { hours: 6 }, null, { type: 'CommunityEvent', about: 1 }),
  thread(5, 9, { hours: 9 }, null, { type: 'VolunteerOpportunity', about: 1 }),
  thread(6, 9, { hours: 12 }, null, { type: 'Story', about: 1, lovedby: [5] }),
  thread(7, 3, { hours: 15 }, 'Trovana is twenty years old this week.', {
    type: 'Alert',
    groupid: undefined,
    html: '<p>Trovana is <b>twenty years old</b> this week. Thank you all!</p><script>window.hacked = "news"</script>',
  }),
  thread(8, 10, { hours: 18 }, JSON.stringify(POSTER), { type: 'Noticeboard', lovedby: [5] }),
  thread(9, 11, { hours: 20 }, '{ "title": "Church h', { type: 'Noticeboard' }),
  thread(10, 26, { hours: 22 }, 'Something new', { type: 'Hologram' }),
  thread(11, 27, { hours: 25 }, 'Has anybody a sofa to spare? We have just moved in.', { closed: true }),
  ...['ReferToOffer', 'ReferToWanted', 'ReferToTaken', 'ReferToReceived'].map((type, n) =>
    reply(1101 + n, 11, 1, { hours: 24 - n }, null, { type }),
  ),
  thread(12, 22, { hours: 27 }, 'Earn money from home!!!', { hiddenby: 1 }),
  thread(13, 28, { hours: 30 }, 'The football club is looking for referees.', { unfollowedby: [5, 1] }),
  thread(14, 29, { hours: 34 }, 'This is how the lake was saved: https://news.example.test/lake?a=1&b=2', {
    preview: {
      url: 'https://news.example.test/lake?a=1&b=2',
      title: 'How we saved the lake',
      description: 'Forty neighbours and a borrowed digger.',
      image: '/pictures/post/lake.svg',
    },
  }),
  thread(15, 30, { hours: 38 }, LONG, { lovedby: [5, 9, 10, 11, 25] }),
  thread(16, GONE, { hours: 42 }, 'Goodbye everybody, it was lovely here.'),
  thread(17, 31, { hours: 46 }, 'Sorry, wrong place.', { deleted: ago({ hours: 45 }), deletedby: 31 }),
  thread(18, 5, { days: 3 }, 'Dunmere has a new reuse shop beside the library.', { groupid: 4 }),
]

/**
 * Used twice. sampleNews turns each text into a thread, 19 to 28, by members 25 to 34 and 4 to 13
 * days old. generatedNews goes round the list with n % 10, from 20 days back. There is room for
 * one more text before the authors run past 35, the last person in members.ts.
 */
const CHAT = [
  'Thank you to whoever returned my gloves!',
  'Which day do the bins go out over the holidays?',
  'Our library lends cake tins now. I have tried the rabbit.',
  'Does anybody else have swifts under the roof this year?',
  'The path by the mill is open again.',
  'Is there a choir that takes people who cannot read music?',
  'I have learnt to mend zips. Bring me your coats!',
  'Where do you take old paint?',
  'The apple tree by the bus stop is ripe, and it belongs to everybody.',
  'Three things left our loft this week, and only one came in.',
]

/** Enough for a third page of ten. */
const sampleNews = (): StoredNews[] => [
  ...special(),
  ...CHAT.map((message, n) => thread(19 + n, 25 + n, { days: 4 + n }, message)),
]

/**
 * Those more than 30 hours old count as seen, which leaves member 5 with six unseen ones, 9 to 14;
 * the oldest of them is 26 hours old. more is spread last, so 15 and 16 can go to members 1 and 4
 * instead.
 */
const told = (
  id: number,
  type: string,
  hours: number,
  more: Partial<StoredNotification> = {},
): StoredNotification => ({
  id,
  type,
  userid: 5,
  seen: hours > 30,
  timestamp: ago({ hours }),
  ...more,
})

/** Mostly for member@sandbox.test. */
const sampleNotifications = (): StoredNotification[] => [
  told(1, 'TryFeed', 300),
  told(2, 'GiftAid', 200),
  told(3, 'MembershipRejected', 190),
  told(4, 'MembershipApproved', 180),
  told(5, 'MembershipPending', 170),
  told(6, 'Telegram', 100),
  told(7, 'Exhort', 72, {
    title: 'It is Reuse Week',
    text: 'What could you pass on?',
    url: 'https://reuse.example.test/',
  }),
  told(8, 'AboutMe', 50),
  told(9, 'OpenPosts', 26, { text: '3' }),
  told(10, 'LovedPost', 17, { fromuser: 10, newsfeedid: 8, noticeboard: { name: 'Village green' } }),
  told(11, 'LovedComment', 8, { fromuser: 9, newsfeedid: 105 }),
  told(12, 'CommentOnCommented', 3, { fromuser: 25, newsfeedid: 103 }),
  told(13, 'LovedPost', 2, { fromuser: 25, newsfeedid: 2 }),
  told(14, 'CommentOnYourPost', 1, { fromuser: 9, newsfeedid: 201 }),
  told(15, 'AboutMe', 40, { userid: 1 }),
  told(16, 'AboutMe', 60, { userid: 4 }),
]

/** Older threads, each by another member, with up to seven replies. */
const generatedNews = (): StoredNews[] =>
  generate(1, (id, n) => [
    thread(id, id, { days: 20 + n }, CHAT[n % CHAT.length]!),
    ...Array.from({ length: n % 8 }, (_, place) =>
      reply(id * 100 + place, id, FIRST_GENERATED + place, { days: 19 + n }, 'Thank you for telling us.'),
    ),
  ]).flat()

news.seed(sampleNews)
// Unit n has n % 8 replies: none for unit 8, three for unit 11. Their ids start at the thread's id
// times 100, so reply finds the right head by dividing. The thread's id is also its author's user
// id.
news.seed(generatedNews)
// Several of these name news entries by the fixed ids in special: 2, 8, 103, 105 and 201.
// Renumbering an entry there means changing its newsfeedid as well.
notifications.seed(sampleNotifications)
