// Posts of the last few minutes, for the live map. Some lie ever further from SB1 1AA, for the travel-time slider.
import { groups } from '../groups'
import { ago } from '../network'
import { people, person } from '../people'
import { photo, posts, type Post } from '../posts'
import { post } from './posts'

const HOME = { lat: 52.5, lng: -1.5 }
const NEIGHBOUR_TOWN = 1248
const FIRST_TOWN = 1000
const POSTER = 401

/** Each comes into reach with five more minutes of driving, the first at 15 minutes. */
const DOWN_THE_ROAD = ['Deckchairs', 'Record player', 'Bird table', 'Hat stand', 'Easel', 'Canoe paddle']

const ELSEWHERE = [
  'Bread bin',
  'Doll house',
  'Hosepipe',
  'Step stool',
  'Board games',
  'Sledge',
  'Wok',
  'Desk lamp',
  'Flower vases',
  'Dog bed',
  'Tennis racket',
  'Suitcase',
  'Cushions',
  'Spade',
]

function recent(n: number, item: string, groupid: number, place: { lat: number; lng: number }): Post {
  const id = 401 + n
  // Five seconds apart, in an order that mixes near and far.
  const arrival = ago({ minutes: 2 + ((n * 7) % 20) / 12 })
  return post(
    id,
    POSTER,
    'Offer',
    item,
    'In good order, and ready to collect.',
    [{ groupid, collection: 'Approved', arrival }],
    {
      lat: place.lat,
      lng: place.lng,
      locationid: undefined,
      attachments: [photo(4000 + id, item)],
    },
  )
}

people.seed(() => [person(POSTER, 'Noor Whitlock', 'noor.whitlock@example.test')])

posts.seed(() => [
  ...DOWN_THE_ROAD.map((item, n) =>
    recent(n, item, NEIGHBOUR_TOWN, { lat: HOME.lat, lng: HOME.lng - 0.115 - n * 0.0435 }),
  ),
  ...ELSEWHERE.map((item, n) => {
    const town = groups.get(FIRST_TOWN + n * 35 + 5)!
    return recent(DOWN_THE_ROAD.length + n, item, town.id, town)
  }),
])
