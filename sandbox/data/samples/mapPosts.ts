// Posts for the maps: a town that needs clusters, a village that doesn't, and several at one address.
import { ago } from '../network'
import { posts, type Post } from '../posts'
import { post } from './posts'

const DUNMERE = 4
const TOWN = { lat: 52.9, lng: -1.2 }
const VILLAGE = { lat: 53.0, lng: -1.1 }
const DOOR = { lat: 52.96, lng: -1.15 }

const FIRST_POSTER = 25
const POSTERS = 11

type Point = typeof TOWN

// A spiral spreads any number of points evenly.
const around = ({ lat, lng }: Point, n: number): Point => ({
  lat: lat + 0.004 * Math.sqrt(n) * Math.cos(2.4 * n),
  lng: lng + 0.006 * Math.sqrt(n) * Math.sin(2.4 * n),
})

const given = (id: number, item: string, place: Point): Post =>
  post(
    id,
    FIRST_POSTER + (id % POSTERS),
    id % 4 ? 'Offer' : 'Wanted',
    item,
    'Collection from the front garden.',
    [{ groupid: DUNMERE, collection: 'Approved', arrival: ago({ days: 2, hours: id % 60 }), approvedby: 3 }],
    { ...place, locationid: undefined },
  )

const TOWN_THINGS = ['Plates', 'Paint', 'Tiles', 'Jars', 'Hangers']

const mapPosts = (): Post[] => [
  ...Array.from({ length: 25 }, (_, n) =>
    given(301 + n, TOWN_THINGS[n % TOWN_THINGS.length]!, around(TOWN, n)),
  ),
  ...['Firewood', 'Hay net', 'Water butt'].map((item, n) => given(331 + n, item, around(VILLAGE, n))),
  ...['Bedside table', 'Lamp', 'Mirror'].map((item, n) => given(341 + n, item, DOOR)),
]

posts.seed(mapPosts)
