// Ordinary posts in any number, the same ones at every start.
import type { PostType } from '../../../src/records/post'
import { secondGroupOf } from '../groups'
import { ago, FIRST_GENERATED, generate, sandboxScale } from '../network'
import { photo, posts, type Entry, type Post } from '../posts'
import { post } from './posts'

/**
 * Makes everyday posts out of short lists of things, wishes and closing lines. Remainders of the
 * post's number n do the choosing, not chance, so at the same scale a number keeps its words,
 * poster and place. ordinary builds one post for the poster that posterOf gives, and
 * generatedPosts calls it for an approved and a pending batch. The turn it passes moves a poster
 * on to other things.
 */
const THINGS: [item: string, text: string][] = [
  ['Chest of drawers', 'Pine, four drawers, 80 cm wide. The bottom one sticks a little in damp weather.'],
  ['Double mattress', 'Two years old, from our spare room. It has always had a protector on.'],
  ['Bag of baby clothes', 'Newborn to six months, all washed. Mostly yellow and green.'],
  ['Office chair', 'Adjustable height. One arm is a bit loose, but nothing a screwdriver cannot fix.'],
  ['Garden table', 'Round, wooden, needs a coat of oil before the summer.'],
  ['Jigsaw puzzles', 'Six of them, 1,000 pieces each. All complete, I did every one this winter.'],
  ['Curtains', 'Dark blue, lined, 220 cm drop. They darken a room very well.'],
  ['Electric kettle', 'Works perfectly. We were given a new one for our wedding.'],
  ['Pushchair', 'Folds flat and fits a small boot. With rain cover and a basket.'],
  ['Bricks', 'Around a hundred reclaimed bricks, stacked by the gate.'],
  ['Cookery books', 'Two boxes, from baking to curries. Please take them all.'],
  ['Single bed frame', 'White metal, comes apart. I have kept the screws in a bag.'],
  ['Printer', 'Prints and scans. The black cartridge is nearly full.'],
  ['Plant pots', 'Terracotta, ten large and twenty small. One or two are chipped.'],
  ['Guitar', 'Three-quarter size, good for a child who wants to learn. It could do with new strings.'],
  ['Fridge freezer', 'Tall, clean and cold. The kitchen is being replaced, so it has to go by Friday.'],
  ['Walking boots', 'Size 7, worn twice. They are just too narrow for me.'],
  ['Dining chairs', 'Four, with green seats. Two have been mended and hold well.'],
  ['Microwave', '800 watts, with a turntable. The clock no longer works.'],
  ['Fish tank', '40 litres, with a lamp and some gravel.'],
  ['Toolbox', 'Metal, with a few spanners and a hammer in it.'],
  ['Cat carrier', 'Grey plastic, clean. Our old boy will not need it any more.'],
  ['Wool rug', 'Two by three metres, red and brown. From a home without pets.'],
  ['Bookshelf speakers', 'A pair, with their cables. Still a lovely warm sound.'],
  ['Ladder', 'Aluminium, two sections of three metres each.'],
]

const WISHES = [
  'For a friend who is setting up home with very little. I can collect any evening.',
  'Has anybody got one that only takes up space? Its condition is not important.',
  'For the spring fair of our village hall. We would say thank you with cake.',
  'We are on a small budget after the move, so this would be a great help.',
]

const CLOSINGS = [
  'Collection only, please.',
  'I am in most evenings after six.',
  'It can stay in the porch if you can only come during the day.',
  'First to say when they can collect gets it.',
  'There is parking right outside, and I can help to carry.',
  'Please tell me roughly when you could come.',
  'Weekends suit me best.',
]

function ordinary(id: number, n: number, turn: number, entry: Entry): Post {
  const poster = posterOf(n)
  // Each turn moves three places on among the 25 things. At scale 10 there are 30 poster numbers,
  // and n = 4 and n = 34 both give 28. Turn 0 makes that 28 % 25 = 3, the office chair, and turn 1
  // makes it 31 % 25 = 6, the curtains.
  const [item, text] = THINGS[(poster + turn * 3) % THINGS.length]!
  const type: PostType = n % 5 === 4 ? 'Wanted' : 'Offer'
  const body = type === 'Offer' ? `${text}\n\n${CLOSINGS[n % CLOSINGS.length]}` : WISHES[n % WISHES.length]!
  // A remainder of 4 is a wanted post and has no pictures, so offers use the first four counts. n
  // = 8 is an offer with three.
  const pictures = type === 'Offer' ? [1, 2, 1, 3, 0][n % 5]! : 0
  // Latitudes run from 52.46 to 52.539 and longitudes from -1.54 to -1.462. The remainders repeat
  // after 80 and 79 posts, which share no factor, so a place returns only after 6,320. For n = 3
  // it is 52.491, -1.539.
  const spread = { lat: 52.5 + ((n * 37) % 80) / 1000 - 0.04, lng: -1.5 + ((n * 53) % 79) / 1000 - 0.04 }
  return post(id, FIRST_GENERATED + poster, type, item, body, [entry], {
    ...spread,
    attachments: Array.from({ length: pictures }, (_, side) => photo(id * 10 + side, `${item} ${side + 1}`)),
  })
}

// Few enough people post that most have a history to look at.
const posterOf = (n: number) => (n * 7) % (sandboxScale() * 3)

/**
 * Approved posts alternate between group 1 and the poster's second group, each half an hour older
 * than the one before. Pending ones add 100,000 to their ids to keep apart from these. They use
 * turn 7, but n = 5, 14, 23 and so on use turn 0, which repeats the poster and item of approved
 * post n as long as n is below three times the scale.
 */
const generatedPosts = (): Post[] => [
  ...generate(10, (id, n) =>
    ordinary(id, n, Math.floor(n / (sandboxScale() * 3)), {
      groupid: n % 2 ? 1 : secondGroupOf(posterOf(n)),
      collection: 'Approved',
      arrival: ago({ hours: 24 + n / 2 }),
      approvedby: 1,
    }),
  ),
  ...generate(1, (id, n) =>
    // One in nine has been posted before.
    ordinary(id + 100_000, n, n % 9 === 5 ? 0 : 7, {
      groupid: 1,
      collection: 'Pending',
      arrival: ago({ hours: 19, minutes: n }),
    }),
  ),
]

posts.seed(generatedPosts)
