// Posts in every state that moderators and members meet.
import type { Verdict } from '../../../src/records/message'
import type { PostType } from '../../../src/records/post'
import { ago, type Age } from '../network'
import { locations } from '../places'
import { photo, posts, subjectOf, type Entry, type Post } from '../posts'

/**
 * Builds a post's entry on one community; a post on two of them, such as 110, takes two calls.
 * `ago` works out the arrival when this is called, so the lists below are functions: as constants
 * they would keep the times of module load. Without a fourth argument `approvedby` stays
 * undefined.
 */
const on = (groupid: number, collection: Entry['collection'], age: Age, approvedby?: number): Entry => ({
  groupid,
  collection,
  arrival: ago(age),
  approvedby,
})

/** A post made in the members' app: an item, a place, a text. */
export function post(
  id: number,
  fromuser: number,
  type: PostType,
  item: string,
  textbody: string,
  entries: Entry[],
  more: Partial<Post> = {},
): Post {
  // Tests for the key and not the value, because an explicit undefined means that the post has no
  // location. Post 101 leaves the key out and gets location 1, post 116 passes 2, and post 153
  // passes undefined and keeps it. With `??` that last case would fall back to 1.
  const locationid = 'locationid' in more ? more.locationid : 1
  // Without a place, `lat` and `lng` stay undefined unless `more` brings its own. `more` is spread
  // last and so wins over everything worked out here: post 112 has no location but lies at 6.45,
  // 3.39. The spread is shallow, so an `item` in `more` replaces the whole object and must repeat
  // the name, as in post 171. Draft 175 has no entries and is dated an hour ago.
  const place = locations.get(locationid)
  return {
    id,
    fromuser,
    type,
    subject: subjectOf(type, item, entries[0]?.groupid, locationid),
    textbody,
    item: { name: item },
    locationid,
    lat: place?.lat,
    lng: place?.lng,
    entries,
    attachments: [],
    outcomes: [],
    edits: [],
    promises: [],
    related: [],
    availableinitially: 1,
    availablenow: 1,
    source: 'Platform',
    fromip: '203.0.113.7',
    fromcountry: 'United Kingdom',
    date: entries[0]?.arrival ?? ago({ hours: 1 }),
    ...more,
  }
}

/** A post that came by mail: only a subject, no item and no place of its own. */
const mailed = { item: undefined, locationid: undefined, source: 'Email' }

/**
 * Wraps a keyword in the nested shape that a post's `worry` list holds. Each keyword given to post
 * 108 also occurs in its text, so a change to that text must keep the two in step.
 */
const worry = (id: number, keyword: string, type: string) => ({ worryword: { id, keyword, type } })

/**
 * The voter follows from the id: verdicts 1 to 4 come from members 25 to 28, so nobody votes twice
 * and the poster, 30, is not among them. `more` comes last, which lets verdict 1 turn the default
 * 'Reject' into 'Approve'; the other three differ in category and comment.
 */
const verdict = (id: number, more: Partial<Verdict>): Verdict => ({
  id,
  userid: 24 + id,
  result: 'Reject',
  ...more,
})

/**
 * The raw mail behind post 103, with the same words as plain text and as HTML. In the first part
 * `=C3=A9` is the quoted-printable form of é, matching the post's `textbody`. The HTML part
 * carries a remote image, an event handler, a script and a script link. The last three set
 * `window.hacked` to 'mail' if they run, while post 115 sets it to true, so the value tells which
 * source ran. The blank lines end each block of headers and must stay; post 103 turns the line
 * ends into CRLF, as mail has them.
 */
const HTML_MAIL = `From: Clara Webb <clara@example.test>
To: ashcombe@sandbox.test
Subject: Free to a good home
Date: Mon, 4 Mar 2024 09:12:44 +0000
MIME-Version: 1.0
Content-Type: multipart/alternative; boundary="part"

--part
Content-Type: text/plain; charset=utf-8
Content-Transfer-Encoding: quoted-printable

Free to a good home: two caf=C3=A9 chairs and a small table, all a bit worn.

--part
Content-Type: text/html; charset=utf-8

<div style="color: #336633"><p>Free to a <b>good home</b>: two caf&eacute; chairs and a small table, all a bit worn.</p>
<img src="http://tracker.example.test/open.gif" width="1" height="1"><img src="x" onerror="window.hacked = 'mail'">
<script>window.hacked = 'mail'</script><p><a href="javascript:window.hacked = 'mail'">My other things</a></p></div>

--part--
`

/**
 * Posts with at least one entry that awaits approval, from 25 minutes to 18 hours old. Most wait
 * on community 1, but 110 is approved there and waits on 2, and 116 is on 2 alone. Its order of
 * entries matters in 110: the first one, 12 hours old, sets the post's date. 104 and 105 are held
 * by different moderators, 1 and 2. 111 names 143, a post by the same member in `live`, as
 * related.
 */
const pending = () => [
  post(
    101,
    9,
    'Offer',
    'Oak bookcase',
    'Solid oak, five shelves, 180 cm tall and 90 cm wide. One shelf has a small water mark, otherwise in very good condition.\n\nYou will need two people and a van, as it does not come apart. I am in most evenings after six.',
    [on(1, 'Pending', { minutes: 25 })],
    { attachments: [photo(1001, 'Oak bookcase'), photo(1002, 'Oak bookcase, side')] },
  ),
  post(102, 25, 'Wanted', 'Cot mattress', '', [on(1, 'Pending', { minutes: 50 })], {
    ...mailed,
    subject: 'WANTED: Cot mattress',
  }),
  post(
    103,
    29,
    'Other',
    'Free to a good home',
    'Free to a good home: two café chairs and a small table, all a bit worn.',
    [on(1, 'Pending', { hours: 2 })],
    { ...mailed, subject: 'Free to a good home', message: HTML_MAIL.replaceAll('\n', '\r\n') },
  ),
  post(
    104,
    26,
    'Offer',
    'Air rifle',
    'Old air rifle from my late father. No licence needed as far as I know.',
    [on(1, 'Pending', { hours: 5 })],
    { heldby: 1 },
  ),
  post(
    105,
    27,
    'Offer',
    'Rabbit hutch with two rabbits',
    'Moving abroad and can sadly not take them. They are sisters and must stay together.',
    [on(1, 'Pending', { hours: 6 })],
    { heldby: 2, attachments: [photo(1003, 'Rabbit hutch')] },
  ),
  post(106, 10, 'Offer', 'Phone chargers', 'Box of assorted chargers, cash on collection.', [
    on(1, 'Pending', { hours: 7 }),
  ]),
  post(107, 99, 'Offer', 'Garden chairs', 'Four folding chairs, a little faded by the sun.', [
    on(1, 'Pending', { hours: 8 }),
  ]),
  post(
    108,
    28,
    'Offer',
    'Contents of garden shed',
    'Clearing out the shed: weedkiller, slug pellets, some rat poison, half a box of vitamins and a knife set. Take all or nothing.',
    [on(1, 'Pending', { hours: 9 })],
    {
      worry: [
        worry(1, 'knife', 'Review'),
        worry(2, 'weedkiller', 'Regulated'),
        worry(3, 'rat poison', 'Reportable'),
        worry(4, 'vitamins', 'Medicine'),
        worry(5, 'all or nothing', 'Manners'),
      ],
    },
  ),
  post(
    109,
    30,
    'Offer',
    'Sofa bed',
    'Grey two-seater that folds out to a double. Smoke-free home, but we do have a cat.',
    [on(1, 'Pending', { hours: 10 })],
    {
      attachments: [photo(1004, 'Sofa bed')],
      microvolunteering: [
        verdict(1, { result: 'Approve' }),
        verdict(2, { msgcategory: 'CouldBeBetter', comments: 'Please say how big it is.' }),
        verdict(3, { msgcategory: 'ShouldntBeHere' }),
        verdict(4, { msgcategory: null, comments: 'Not sure about this one.' }),
      ],
    },
  ),
  post(
    110,
    11,
    'Wanted',
    'Moving boxes',
    'We move at the end of the month. Any size is welcome, and tape or bubble wrap too.',
    [on(1, 'Approved', { hours: 12 }, 1), on(2, 'Pending', { hours: 11 })],
  ),
  // The same subject as 141, which is live on the same community, and as 142, which is on another.
  post(
    111,
    9,
    'Offer',
    'Child bike',
    'Red, 16 inch wheels, with stabilisers. Our youngest has outgrown it.',
    [on(1, 'Pending', { hours: 13 })],
    { attachments: [photo(1005, 'Child bike')], related: [143] },
  ),
  post(
    112,
    12,
    'Offer',
    'Laptop',
    'Brand new laptop still in box. I am abroad at the moment, message me your address and I will post it.',
    [on(1, 'Pending', { hours: 14 })],
    {
      locationid: undefined,
      lat: 6.45,
      lng: 3.39,
      fromcountry: 'Nigeria',
      fromip: '5f4dcc3b5aa765d61d8327deb882cf99',
      spamreason: 'Same text as 14 other posts this week',
    },
  ),
  // Its place is Birchley's.
  post(
    113,
    31,
    'Offer',
    'Paving slabs',
    'About thirty, 45 by 45 cm. Heavy, so please bring gloves and help.',
    [on(1, 'Pending', { hours: 15 })],
    { locationid: undefined, lat: 52.56, lng: -1.41 },
  ),
  post(
    114,
    32,
    'Offer',
    'Jam jars',
    'Washed jars with lids, a dozen in each box. Two boxes are gone already.',
    [on(1, 'Pending', { hours: 16 })],
    { availableinitially: 3, availablenow: 1 },
  ),
  post(
    115,
    33,
    'Offer',
    '<img src=x onerror="window.hacked = true"> Lamp',
    'Works <b>fine</b>, but the shade is torn. \\u{1f4a1} <img src=x onerror="window.hacked = true">',
    [on(1, 'Pending', { hours: 17 })],
  ),
  post(
    116,
    34,
    'Offer',
    '<b>Toaster</b> \\u{1f35e}',
    'Four slices. The left lever sticks a little.',
    [on(2, 'Pending', { hours: 18 })],
    { locationid: 2 },
  ),
]

/**
 * Approved posts whose edits still ask for a look. The post itself already holds the new state:
 * the text of 131 equals `newtext`, and its photo 1011 is the one in `newimages`, which is a
 * string and not an array. Change both sides together. In 132 the edit empties the text, so
 * `newtext` is an empty string and not absent, while subject and images are left out.
 */
const edited = () => [
  post(
    131,
    5,
    'Offer',
    'Desk and chair',
    'White desk, 120 cm wide, now with the chair that goes with it.',
    [on(1, 'Approved', { days: 2 }, 1)],
    {
      attachments: [photo(1011, 'Desk and chair')],
      edits: [
        {
          id: 1,
          reviewrequired: 1,
          oldsubject: 'OFFER: Desk (Ashcombe SB1)',
          newsubject: 'OFFER: Desk and chair (Ashcombe SB1)',
          oldtext: 'White desk, 120 cm wide.',
          newtext: 'White desk, 120 cm wide, now with the chair that goes with it.',
          oldimages: '[1010]',
          newimages: '[1011]',
        },
      ],
    },
  ),
  post(132, 9, 'Wanted', 'Bread maker', '', [on(1, 'Approved', { days: 3 }, 1)], {
    edits: [
      {
        id: 2,
        reviewrequired: 1,
        oldtext: 'Any make, as long as it still kneads. My old one gave up after fifteen years.',
        newtext: '',
      },
    ],
  }),
]

/**
 * Posts approved on at least one community; 152 was rejected on 1 and approved on 2. The stored
 * feedback refers to 141, 143, 149, 150 and 151 by number and poster, so renumbering one here
 * would detach it. An outcome must be younger than the arrival: 149 came five days ago and was
 * taken two days ago. 153 has neither location nor coordinates, unlike 112 and 113, which bring
 * their own. 146 spells out its attachment instead of calling `photo`, to point at `missing.png`.
 */
const live = () => [
  post(
    141,
    9,
    'Offer',
    'Child bike',
    'Red, 16 inch wheels, with stabilisers.',
    [on(1, 'Approved', { days: 6 }, 1)],
    { outcomes: [{ outcome: 'Withdrawn', timestamp: ago({ days: 5 }) }] },
  ),
  post(142, 9, 'Offer', 'Child bike', 'Red, 16 inch wheels.', [on(2, 'Approved', { days: 4 }, 1)]),
  post(143, 9, 'Wanted', 'Bigger child bike', 'For a seven-year-old.', [on(1, 'Approved', { days: 7 }, 1)]),
  post(
    144,
    35,
    'Offer',
    'Camping set',
    'Tent for three, two sleeping bags and a gas stove. Used for one wet weekend in Wales, never again.',
    [on(1, 'Approved', { hours: 20 }, 1)],
    { attachments: [photo(1021, 'Tent'), photo(1022, 'Sleeping bags'), photo(1023, 'Gas stove')] },
  ),
  post(145, 25, 'Offer', 'Bag of wool', 'Mostly blue.', [on(1, 'Approved', { hours: 30 }, 1)]),
  post(146, 26, 'Offer', 'Wall mirror', 'Round, 60 cm, brass frame.', [on(1, 'Approved', { hours: 40 }, 1)], {
    attachments: [{ id: 1024, path: '/pictures/missing.png', paththumb: '/pictures/missing.png' }],
  }),
  post(
    147,
    27,
    'Offer',
    'Piano stool',
    'Adjustable, with a worn velvet seat.',
    [on(1, 'Approved', { days: 2 }, 1)],
    { promises: [5] },
  ),
  post(
    148,
    28,
    'Offer',
    'Aquarium',
    '60 litres, with pump and filter, without fish.',
    [on(1, 'Approved', { days: 2 }, 1)],
    { promises: [25] },
  ),
  post(149, 29, 'Offer', 'Ironing board', 'Sturdy, new cover.', [on(1, 'Approved', { days: 5 }, 1)], {
    outcomes: [{ outcome: 'Taken', timestamp: ago({ days: 2 }) }],
  }),
  post(150, 30, 'Offer', 'Roof rack', 'Fits most estates.', [on(1, 'Approved', { days: 12 }, 1)], {
    outcomes: [{ outcome: 'Taken', timestamp: ago({ days: 8 }) }],
  }),
  post(
    151,
    31,
    'Wanted',
    'Sewing machine',
    'To learn on. It may be old.',
    [on(1, 'Approved', { days: 5 }, 1)],
    { outcomes: [{ outcome: 'Withdrawn', timestamp: ago({ days: 1 }) }] },
  ),
  post(152, 32, 'Offer', 'Door handles', 'Seven of them, brushed steel.', [
    on(1, 'Rejected', { days: 3 }),
    on(2, 'Approved', { days: 3 }, 1),
  ]),
  post(153, 33, 'Offer', 'Spare pillows', 'Two, washed.', [on(1, 'Approved', { days: 4 }, 1)], {
    locationid: undefined,
  }),
  post(
    154,
    34,
    'Offer',
    'Kitchen clear-out',
    [
      'We are moving into a much smaller flat, so all of this can go:',
      'Cast-iron casserole',
      'Two frying pans',
      'Steamer',
      'Salad spinner',
      'Pasta machine',
      'Fondue set',
      'Cake tins, three sizes',
      'Rolling pin',
      'Kitchen scales',
      'Egg cups',
      'Bread bin',
      'Measuring jug',
      'Please say what you would like.',
      'Collection this weekend only.',
    ].join('\n'),
    [on(1, 'Approved', { days: 1 }, 1)],
  ),
]

/** What member@sandbox.test has posted. */
const mine = () => [
  post(
    171,
    5,
    'Offer',
    'Standing lamp',
    'Brass, 150 cm, with a new bulb.',
    [on(1, 'Approved', { days: 1 }, 1)],
    { attachments: [photo(1031, 'Standing lamp')], item: { name: 'Standing lamp', approxweight: 12 } },
  ),
  post(
    172,
    5,
    'Offer',
    'Tomato plants',
    'Five strong seedlings, a bush variety.',
    [on(1, 'Approved', { days: 2 }, 1)],
    {
      availableinitially: 5,
      availablenow: 2,
      by: [
        { userid: 9, displayname: 'Priya Nair', count: 2 },
        { userid: null, count: 1 },
      ],
    },
  ),
  post(173, 5, 'Wanted', 'Wheelbarrow', 'For the allotment. A flat tyre is no problem.', [
    on(4, 'Approved', { days: 4 }),
  ]),
  post(174, 5, 'Offer', 'Half a bag of cement', 'Opened last week.', [on(1, 'Rejected', { days: 2 })]),
  post(175, 5, 'Offer', 'Picture frames', 'Different sizes, some with glass.', [], { isdraft: true }),
  post(176, 5, 'Offer', 'Office chair', 'The gas lift is new.', [on(1, 'Approved', { days: 3 }, 1)], {
    promises: [9, 25],
  }),
  post(177, 5, 'Offer', 'Set of encyclopaedias', 'All 24 volumes, from 1985.', [
    on(1, 'Approved', { days: 10 }, 1),
  ]),
]

/** The posts of a long-standing member, on communities that no sample account moderates. */
const ofVera = () =>
  ['Sewing machine', 'Yoga mat', 'Bird feeder', 'Tea set'].map((item, n) =>
    post(181 + n, 14, 'Offer', item, 'Hardly used.', [on(5 + n, 'Approved', { days: 70 + n })]),
  )

/**
 * Ids must not repeat across the five lists, which use 101 to 116, 131 to 132, 141 to 154, 171 to
 * 177 and 181 to 184; the recent posts start at 401. Each call builds new objects, so changes made
 * to one set do not reach the next.
 */
const samplePosts = (): Post[] => [...pending(), ...edited(), ...live(), ...mine(), ...ofVera()]

// Hands over the function and not its result, so the ages count from the moment the table calls
// it. Importing this module is enough to register the posts; `recentPosts.ts` imports `post` from
// here, so this seed is registered before its own.
posts.seed(samplePosts)
