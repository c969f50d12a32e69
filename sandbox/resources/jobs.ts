/*
 * Holds seven sample adverts and answers searches of them. An id alone decides when it is given;
 * otherwise the request has to yield a position, from a place name or coordinates, and adverts
 * close to it are kept, narrowed by category if one is asked for. Category and coordinates serve
 * the search and are taken off before the answer.
 */
import type { Job } from '../../src/records/job'
import { Table } from '../data/network'
import { locations } from '../data/places'
import { open, refuse, resource, type Call } from '../server/server'

type Advert = Job & { id: number; category: string; lat: number; lng: number }

/**
 * `more` is spread last and so wins over the defaults, even with undefined: advert 6 ends up
 * without a body.
 */
const advert = (
  id: number,
  title: string,
  category: string,
  cpc: number,
  more: Partial<Omit<Job, 'id'>> = {},
): Advert => ({
  id,
  title,
  category,
  cpc,
  lat: 52.5 + id / 500,
  lng: -1.5,
  job_reference: `SB-${4000 + id}`,
  location: 'Ashcombe',
  body: 'A friendly team, flexible hours and a pension from the first day.',
  url: `https://jobs.example.test/${4000 + id}`,
  ...more,
})

const jobs = new Table<Advert>(() => [
  advert(1, 'Delivery driver', 'Distribution', 0.15, { body: 'Earn Â£14 an hour, or Â£16 at night.' }),
  advert(2, 'Care assistant', 'Social Care', 0.2, { location: ', High Street' }),
  advert(3, 'Café manager', 'Catering', 0.15, { body: 'Open at seven.\\nHome by four.<br>Cake included.' }),
  advert(4, 'Bookkeeper', 'Accounting/Financial/Insurance', 10.5),
  advert(5, 'Primary school teacher', 'Public Sector', 9.99, { location: '' }),
  advert(6, 'Shop assistant', 'Retail/Purchasing', 0.1, { body: undefined }),
  advert(7, 'Warehouse operative and forklift driver, nights and weekends, immediate start', 'Other', 0.3),
])

/**
 * In degrees, with no correction for longitude. The adverts lie between 52.502 and 52.514, so a
 * position near them is near all seven.
 */
const NEAR = 0.5

/** The search position; without one there are no results. */
function placeOf(call: Call) {
  const name = call.optionalText('location')
  // A name takes precedence: an unknown one finds nothing, even if coordinates came along.
  if (name) return locations.find((location) => location.name === name)
  return call.has('lat') ? { lat: call.number('lat'), lng: call.number('lng') } : undefined
}

const record = ({ category, lat, lng, ...job }: Advert): Job => job

resource('/jobs', {
  GET: open((call) => {
    if (call.has('id')) return { jobs: jobs.where(({ id }) => id === call.number('id')).map(record) }
    const place = placeOf(call)
    const asked = call.optionalText('category')
    const found = jobs.where(
      ({ lat, lng, category }) =>
        place && Math.hypot(lat - place.lat, lng - place.lng) < NEAR && (!asked || category === asked),
    )
    return { jobs: found.map(record) }
  }),

  POST: open((call) => {
    if (!call.has('id') && !call.has('link')) refuse('Missing id or link')
  }),
})
