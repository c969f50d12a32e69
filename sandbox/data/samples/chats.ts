// Chats of every kind, as members and moderators find them.
import { addresses, addressRecord } from '../addresses'
import { chatMails, chatMessages, rooms, type Room, type StoredMessage } from '../chats'
import { ago, FIRST_GENERATED, generate, type Age } from '../network'
import { nameOf } from '../people'

/**
 * Builds sample chat rooms, their messages and one stored mail, and hands them to three
 * collections as seeds. The talks come from functions, so ages turn into dates when those run and
 * not when the module loads. says makes a line without ids; talk numbers the lines of one chat and
 * works out how far each reader has read. Rooms and messages come from two separate runs of
 * sampleTalks, and they fit together only because every id follows from the chat's id and a line's
 * place in its list.
 */
type Line = Omit<StoredMessage, 'id' | 'chatid'>

/**
 * Room and messages stay together while they are built, because the room's seen marks hold message
 * ids. The seeds take them apart again.
 */
interface Talk {
  room: Room
  /**
   * Oldest first: talk counts unread messages from the end of this list and does not look at the
   * dates.
   */
  messages: StoredMessage[]
}

/** One message of a chat. Texts alone are plain messages. */
const says = (userid: number, age: Age, message: string | null, more: Partial<Line> = {}): Line => ({
  userid,
  message,
  type: 'Default',
  date: ago(age),
  ...more,
})

/**
 * talk adds these two user ids as readers of any chat with a groupid, whichever group it is. In
 * chat 26 user 1 is the member as well; both entries then carry the same mark, and
 * Object.fromEntries keeps one of them.
 */
const FIRST_VOLUNTEERS = [1, 2]

/** Everybody in a chat has read it, but for its last `unread` messages. */
function talk(
  id: number,
  between: Pick<Room, 'chattype' | 'user1' | 'user2' | 'groupid'>,
  lines: Line[],
  unread: Record<number, number> = {},
): Talk {
  // Leaves room for a thousand messages to a chat. The seven lines of chat 3 become 3000 to 3006;
  // a 1001st line would take the first id of chat 4.
  const messages = lines.map((line, n) => ({ ...line, id: id * 1000 + n, chatid: id }))
  // Without a groupid, as in a chat between two members, no volunteers are added, so they get no
  // seen mark in that room.
  const readers = [between.user1, between.user2, ...(between.groupid ? FIRST_VOLUNTEERS : [])]
  // Index -1 is the last message, and each unread one moves a step further back. In chat 3 member
  // 5 has two unread: at(-3) of 3000 to 3006 is 3004, while member 25 gets 3006. If nothing is
  // left at that place, as for both volunteers in chat 21 or in the empty chat 9, the mark is 0.
  const seen = readers.map((reader) => [reader, messages.at(-1 - (unread[reader!] ?? 0))?.id ?? 0])
  // Each room gets its own new lists for closedby and blockedby, so adding a user to one cannot
  // show up in another.
  return {
    room: { ...between, id, seen: Object.fromEntries(seen), closedby: [], blockedby: [] },
    messages,
  }
}

/**
 * The order does not tell who wrote first: chat 2 is pair(27, 5) and opens with a message from 5.
 * With as const the chattype keeps its literal type instead of widening to string.
 */
const pair = (user1: number, user2: number) => ({ chattype: 'User2User', user1, user2 }) as const
/**
 * The group takes the place of a second user, and its groupid is what makes talk count the
 * volunteers as readers.
 */
const withMods = (user1: number, groupid: number) => ({ chattype: 'User2Mod', user1, groupid }) as const
const amongMods = (groupid: number) => ({ chattype: 'Mod2Mod', groupid }) as const

/**
 * Looks the address up at each call, so the ids used here, 2 and 4, must exist by then. The
 * exclamation mark only satisfies the type checker and tests nothing at run time.
 */
const address = (id: number) => addressRecord(addresses.get(id)!)

/**
 * These 27 names give 108 messages, which together with the twelve after them fill ids 1000 to
 * 1119 of chat 1. There is room for one more name. A 29th would start at 0 minutes, newer than the
 * messages from 20 hours ago that follow it in the list, and the order would break.
 */
const PLANTS =
  'runner beans,strawberry runners,mint,rhubarb,chives,leeks,sage,pumpkins,courgettes,sweet peas,dahlias,foxgloves,raspberry canes,spinach,beetroot,lavender,parsley,marigolds,sunflowers,kale,garlic,thyme,lupins,hollyhocks,peppers,chard,radishes'
/**
 * Five answers here and four closing lines in WHEN make a pair come back only after twenty plants.
 * For n = 6 they are the second answer and the third closing line.
 */
const GOOD = ['Oh yes, lovely.', 'Yes please!', 'Go on then.', 'I would love some.', 'A few, thank you.']
const WHEN = ['I can drop them off tomorrow.', 'Come by after six.', 'They are by the gate.', 'No hurry.']

/** Four messages about each plant: two in a row, a later answer, and a closing one. */
const gardeners = () =>
  PLANTS.split(',').flatMap((plant, n) => {
    // An age in minutes that drops by one day with each plant, from 40,320 for the first to 2,880,
    // or two days, for the last.
    const start = (28 - n) * 24 * 60
    // A smaller age is a later time, so subtracting moves the talk on. For the first plant the
    // four messages are 40,320, 40,318, 40,275 and 40,260 minutes old, which keeps the list oldest
    // first.
    return [
      says(9, { minutes: start }, `Do you have room for some ${plant}?`),
      says(9, { minutes: start - 2 }, 'I have far too many again.'),
      says(5, { minutes: start - 45 }, GOOD[n % GOOD.length]!),
      says(9, { minutes: start - 60 }, WHEN[n % WHEN.length]!),
    ]
  })

/** The chats of member@sandbox.test with other members. */
const ofMember = (): Talk[] => [
  talk(1, pair(5, 9), [
    ...gardeners(),
    says(9, { hours: 20 }, 'Hello! Is the lamp still there? It would suit our hall.', {
      type: 'Interested',
      refmsgid: 171,
    }),
    says(5, { hours: 19 }, 'It is, and it works.'),
    says(5, { hours: 19 }, null, { type: 'Image', image: '/pictures/post/standing-lamp.svg' }),
    says(9, { hours: 18 }, 'Beautiful \\u{1f60d} And is the office chair free as well?', {
      type: 'Interested',
      refmsgid: 176,
    }),
    says(5, { hours: 18 }, 'Yes. Shall we say the day after tomorrow?'),
    says(5, { hours: 18 }, null, { type: 'Promised', refmsgid: 176 }),
    says(5, { hours: 18 }, null, { type: 'Address', address: address(2) }),
    says(9, { hours: 17 }, null, { type: 'Image', image: '/pictures/post/hall.svg' }),
    says(9, { hours: 17 }, 'That is where it will stand.', { mailedtoall: true }),
    says(9, { hours: 5 }, null, { type: 'Nudge' }),
    says(5, { hours: 4 }, 'Sorry, I was at work. See you then!'),
    says(9, { hours: 4 }, 'Perfect, thank you.'),
  ]),
  talk(2, pair(27, 5), [
    says(5, { days: 2 }, 'I play every day and my chair is far too low. May I have the stool?', {
      type: 'Interested',
      refmsgid: 147,
    }),
    says(27, { hours: 46 }, null, { type: 'Schedule' }),
    says(5, { hours: 45 }, null, { type: 'ScheduleUpdated' }),
    says(27, { hours: 44 }, null, { type: 'Promised', refmsgid: 147 }),
    says(27, { hours: 43 }, null, { type: 'Reneged', refmsgid: 147 }),
    says(27, { hours: 43 }, 'Sorry, I pressed the wrong button.'),
    says(27, { hours: 43 }, null, { type: 'Promised', refmsgid: 147 }),
    // She has taken this one out of her address book since.
    says(27, { hours: 42 }, null, { type: 'Address', address: { ...address(4), id: 98 } }),
    says(27, { hours: 42 }, 'Not that one, we have moved.'),
    says(27, { hours: 42 }, null, { type: 'Address', address: address(4) }),
    says(5, { hours: 30 }, null, { type: 'Nudge' }),
    says(27, { hours: 26 }, 'Tomorrow at two is fine.'),
  ]),
  talk(
    3,
    pair(5, 25),
    [
      says(25, { days: 3 }, 'Could I have the office chair?', { type: 'Interested', refmsgid: 176 }),
      says(5, { days: 3 }, null, { type: 'Promised', refmsgid: 176 }),
      says(25, { days: 2 }, 'And some tomato plants, if there are any left?', {
        type: 'Interested',
        refmsgid: 172,
      }),
      says(5, { hours: 40 }, null, { type: 'Reneged', refmsgid: 172 }),
      says(5, { hours: 30 }, 'Just write to mel@example.test, I see that sooner.', {
        reviewrequired: true,
        reviewreason: 'Email',
      }),
      says(25, { minutes: 50 }, 'Are you in this evening?'),
      says(25, { minutes: 40 }, 'I could come at seven.', { replyexpected: true }),
    ],
    { 5: 2 },
  ),
  talk(
    4,
    pair(22, 5),
    [
      says(22, { hours: 9 }, 'Hi, is the lamp still available?', { type: 'Interested', refmsgid: 171 }),
      says(
        22,
        { hours: 8 },
        'My courier will collect it. Pay the fee at https://courier.example.test/pay?id=5&x=1 and call +33 6 12 34 56 78',
      ),
      says(22, { hours: 7 }, 'Send me your bank details', { reviewrejected: true, reviewreason: 'Money' }),
    ],
    { 5: 2 },
  ),
  talk(5, pair(8, 5), [
    says(8, { hours: 32 }, 'I take the tomatoes. All of them.', { type: 'Interested', refmsgid: 172 }),
    says(5, { hours: 31 }, 'Hello! Two are left, and somebody else has asked first.'),
    says(8, { hours: 30 }, 'Whatever.'),
  ]),
  talk(6, pair(28, 5), [
    says(5, { days: 4 }, 'Would the aquarium fit on this shelf?', { type: 'Interested', refmsgid: 148 }),
    says(28, { days: 4 }, null, { type: 'Image', image: '/pictures/post/aquarium.svg' }),
  ]),
  talk(7, pair(29, 5), [
    says(5, { days: 5 }, 'I could use the ironing board.', { type: 'Interested', refmsgid: 149 }),
    says(29, { days: 5 }, 'Can you come tonight?'),
    says(29, { days: 2 }, null, { type: 'Completed', refmsgid: 149 }),
    says(29, { days: 2 }, null, { type: 'Nudge' }),
  ]),
  talk(8, pair(30, 5), [
    // Its 60th character falls inside the flower emoji.
    says(30, { days: 6 }, 'Thank you so much for that lovely vase, it looks so superb \\u{1f33b}'),
  ]),
  talk(9, pair(5, 31), []),
  talk(10, pair(5, 32), [
    says(32, { days: 62 }, 'The bike is a great success, he never gets off it!'),
    says(5, { days: 61 }, 'So glad to hear that.'),
  ]),
  talk(11, pair(5, 33), [
    says(33, { days: 2 }, 'I have found your glove.'),
    says(5, { hours: 23 }, 'Thank you! When may I come?'),
  ]),
  talk(12, pair(5, 34), [
    says(34, { days: 3 }, 'Do you still need jam jars?'),
    says(5, { hours: 25 }, 'Always. When may I come?'),
  ]),
  talk(13, pair(35, 5), [
    says(5, { days: 8 }, 'Is the deckchair still there?', { type: 'Interested', refmsgid: 99 }),
    says(35, { days: 8 }, 'It went this morning, sorry.'),
  ]),
  talk(14, pair(5, 99), [
    says(99, { days: 12 }, 'May I have the encyclopaedias?', { type: 'Interested', refmsgid: 177 }),
  ]),
]

/** The volunteers' chats, with members and among themselves. */
const ofVolunteers = (): Talk[] => [
  talk(
    20,
    withMods(5, 1),
    [
      says(
        1,
        { days: 2 },
        'Half a bag of cement\n\nPlease say how heavy the bag is, then post it again. Thank you!',
        { type: 'ModMail', refmsgid: 174 },
      ),
      says(5, { days: 2 }, 'About ten kilos. I will add it.'),
      says(2, { hours: 40 }, 'Thank you, Mel.', { mailedtoall: true }),
      says(5, { hours: 8 }, 'He wants money for a courier. That is not right, is it?', {
        type: 'ReportedUser',
        refchatid: 4,
      }),
    ],
    { 1: 1, 2: 1 },
  ),
  talk(
    21,
    withMods(9, 1),
    [
      says(
        9,
        { hours: 3 },
        'Hello, my bookcase has been waiting since this morning. Is anything wrong with it?',
      ),
      says(9, { hours: 3 }, 'The neighbours would like to collect it today.'),
    ],
    { 1: 2, 2: 2 },
  ),
  talk(22, withMods(11, 2), [
    says(11, { days: 1 }, 'Can I post the same thing on two communities?'),
    says(1, { hours: 22 }, 'Yes, as long as you can collect or deliver in both.'),
  ]),
  talk(23, withMods(13, 1), [
    says(1, { days: 9 }, 'Our mails to you come back. Could you check your address?', { type: 'ModMail' }),
  ]),
  talk(
    24,
    amongMods(1),
    [
      says(1, { days: 1 }, 'The air rifle: shall we let it through?'),
      says(2, { hours: 23 }, 'Better not. Ask him to take it to the police station.'),
      says(2, { hours: 2 }, 'I am away until Sunday, could you keep an eye on the queue?'),
    ],
    { 1: 1 },
  ),
  talk(25, amongMods(2), [says(1, { days: 20 }, 'Welcome to the team, Bashir \\u{1f44b}')]),
  talk(26, withMods(1, 4), [
    says(1, { days: 6 }, 'Hello neighbours, do you know of a repair café near you?'),
  ]),
  talk(27, pair(1, 9), [
    says(1, { days: 3 }, 'Is the bigger bike for your daughter?', { type: 'Interested', refmsgid: 143 }),
    says(9, { days: 3 }, 'For her brother, but yes.'),
  ]),
]

/**
 * Makes a message wait for review. toReview uses it eleven times and chat 3 spells out the twelfth
 * by hand, so one call more or fewer changes the number waiting. Fields in more are spread last:
 * they add to the two set here, such as heldby and heldat, and would win over them.
 */
const held = (reviewreason: string, more: Partial<Line> = {}): Partial<Line> => ({
  reviewrequired: true,
  reviewreason,
  ...more,
})

/**
 * Ties the stored mail to the message in chat 33 that gives this number as its bymailid. Both have
 * to use the same one.
 */
const MAIL = 90_001

/**
 * The raw mail behind the first message of chat 33, with the sender's address of member 12, who
 * writes there. Its lines are joined with CR and LF, the line ending of Internet mail.
 */
const sampleMail = () => ({
  id: MAIL,
  subject: 'Re: Piano stool',
  message: [
    'From: Lou Vance <lou-g1@partner.example.test>',
    'To: chat-33@sandbox.test',
    'Subject: Re: Piano stool',
    'Date: Mon, 4 Mar 2024 10:02:11 +0000',
    'MIME-Version: 1.0',
    'Content-Type: text/plain; charset=utf-8',
    '',
    'Is the stool still available?',
    '',
    'Sent from my phone',
    '',
  ].join('\r\n'),
})

/** With the one of member@sandbox.test, twelve messages wait for a volunteer. */
const toReview = (): Talk[] => [
  talk(30, pair(25, 26), [
    says(25, { hours: 26 }, 'Hello, is the mirror still there?', { type: 'Interested', refmsgid: 146 }),
    says(
      25,
      { hours: 25 },
      'My address is wendy.marsh@example.test, or ring +44 20 7946 0000',
      held('Email'),
    ),
    says(25, { hours: 24 }, 'Any evening would suit me.', held('Last')),
  ]),
  talk(31, pair(10, 9), [
    says(
      10,
      { hours: 21 },
      'I can pay cash for the bookcase',
      held('Money', { heldby: 1, heldat: ago({ hours: 2 }) }),
    ),
  ]),
  talk(32, pair(28, 32), [
    says(
      28,
      { hours: 20 },
      'Look: https://pictures.example.test/me',
      held('Link', { heldby: 2, heldat: ago({ hours: 5 }) }),
    ),
  ]),
  talk(33, pair(12, 27), [
    says(
      12,
      { hours: 18 },
      'Is the stool still available? Sent from my phone',
      held('Spam', { bymailid: MAIL }),
    ),
    says(
      12,
      { hours: 17 },
      'Write to me at lou@example.test or LOU@example.test please',
      held('UsedOurDomain'),
    ),
  ]),
  talk(34, pair(14, 30), [says(14, { hours: 15 }, 'Greetings to you dear friend', held('Greetings spam'))]),
  talk(35, pair(18, 31), [says(18, { hours: 14 }, 'How heavy are the slabs?', held('NewCheck'))]),
  talk(36, pair(22, 33), [
    says(22, { hours: 12 }, 'My courier will collect the pillows', held('Referenced known spammer')),
  ]),
  talk(37, pair(20, 29), [
    says(20, { hours: 10 }, 'Доброго дня! Чи ще є праска? \\u{1f642}', held('Language')),
    says(20, { hours: 9 }, null, held('SameImage', { type: 'Image', image: '/pictures/post/iron.svg' })),
  ]),
]

/**
 * Her partners are picked from ids 7 to 35, without 14 herself and without 30, whom she already
 * meets in chat 34. Of the 27 left the first 24 are taken, the last being 32. They get chats 100
 * to 123, which makes 25 with chat 34. Later ones are older: the messages of chat 123 are 43 and
 * 42 days old.
 */
const VERA = 14

/** With the one to review, more chats than Support volunteers see at once. */
const ofVera = (): Talk[] =>
  Array.from({ length: 29 }, (_, n) => 7 + n)
    .filter((id) => id !== VERA && id !== 30)
    .slice(0, 24)
    .map((other, n) =>
      talk(100 + n, pair(VERA, other), [
        says(VERA, { days: 20 + n }, 'Is it still there? I could come today.'),
        says(other, { days: 19 + n }, 'Sorry, it went this morning.'),
      ]),
    )

/**
 * Unit n asks question n % 4 and ends with thanks n % 3, so the same combination returns after
 * twelve units.
 */
const QUESTIONS = [
  'Can I post a sofa that needs new covers?',
  'My post has gone. What did I do wrong?',
  'Somebody did not turn up twice. What can I do?',
  'How do I change my postcode?',
]

const THANKS = ['Thank you, that helps.', 'All right, I will try that.', 'Great, thanks!']

/** One chat more for moderator@ and one for member@ with each unit of scale. */
const generated = (): Talk[] =>
  generate(1, (id, n) => {
    // An age in hours, from 24 to 672, which spreads the units over 28 days and then starts again.
    // Unit 30 gives (1 + 2) * 24 = 72, so its question is 72 hours old, the answer 70 and the
    // thanks 69.
    const start = (1 + (n % 28)) * 24
    // nameOf is given the unit's number n, not the user id. What stands before the first space
    // becomes the greeting.
    const first = nameOf(n).split(' ')[0]
    const question = says(id, { hours: start }, QUESTIONS[n % QUESTIONS.length]!)
    const answer = says(1, { hours: start - 2 }, `Hello ${first}, let me look into that for you.`)
    const thanks = says(id, { hours: start - 3 }, THANKS[n % THANKS.length]!)
    // Units 0, 5, 10 and so on leave their last message unread, for both volunteers in the one
    // chat and for member 5 in the other.
    const unread = n % 5 ? 0 : 1
    // Two chats to a unit need two ids: unit 3 takes FIRST_GENERATED + 6 for the volunteers and +
    // 7 for member 5, so units never share one. Each unit returns a list, and flat() joins these
    // into one.
    return [
      talk(FIRST_GENERATED + 2 * n, withMods(id, 1), [question, answer, thanks], { 1: unread, 2: unread }),
      talk(
        FIRST_GENERATED + 2 * n + 1,
        pair(5, id),
        [
          says(id, { hours: start }, 'Hello! Do you still have any picture frames?'),
          says(5, { hours: start - 1 }, 'I do. Which size are you looking for?'),
          says(id, { hours: start - 2 }, 'Anything for a holiday photo would be great.'),
        ],
        { 5: unread },
      ),
    ]
  }).flat()

/**
 * Chat ids must differ across all five parts, because message ids are made from them. The fixed
 * parts take 1 to 14, 20 to 27, 30 to 37 and 100 to 123.
 */
const sampleTalks = (): Talk[] => [
  ...ofMember(),
  ...ofVolunteers(),
  ...toReview(),
  ...ofVera(),
  ...generated(),
]

rooms.seed(() => sampleTalks().map(({ room }) => room))
// Builds all the talks again. The number and order of lines must be the same in both runs, or the
// seen marks in the rooms would name the wrong messages.
chatMessages.seed(() => sampleTalks().flatMap(({ messages }) => messages))
chatMails.seed(() => [sampleMail()])
