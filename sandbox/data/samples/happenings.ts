// Generated events and opportunities of Ashcombe, for long lists.
import { communityevents, happening, on, volunteerings } from '../happenings'
import { generate } from '../network'
import { photo } from '../posts'

/**
 * Makes events and opportunities from two short lists of titles with one shared builder, whose
 * second argument adds fields for one kind only.
 */
const EVENTS = ['Coffee morning', 'Bike workshop', 'Plant sale', 'Quiz night', 'Sewing circle']
const OPPORTUNITIES = ['Help at the lunch club', 'Mend tools', 'Visit neighbours', 'Plant hedges']

const samples = (titles: string[], more = {}) =>
  generate(1, (id, n) => {
    const title = titles[n % titles.length]!
    // The second number given to on runs from 2 to 61 and starts again; n = 0, 3, 6 and so on have
    // a photo.
    return happening(id, 9, [1], title, 'Everybody is welcome, and there is no need to book.', {
      dates: [on(1, 2 + (n % 60))],
      photo: n % 3 ? null : photo(id, title),
      ...more,
    })
  })

communityevents.seed(() => samples(EVENTS))
volunteerings.seed(() => samples(OPPORTUNITIES, { timecommitment: 'One morning' }))
