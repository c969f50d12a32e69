import { Table } from '../data/network'
import { open, resource } from '../server/server'

interface Trial {
  id: number
  uid: string
  variants: string[]
  /** How many requests there have been; the variants are returned in rotation. */
  dealt: number
}

const trials = new Table<Trial>(() => [
  {
    id: 1,
    uid: 'donation',
    variants: [
      'buttons1',
      'link1',
      'buttons3',
      'link3',
      'buttons1510',
      'quote',
      'paypal1510minutes',
      'buttons2510',
      'buttons51025',
      'whatyoucanrunning',
      'video',
      'buttonsmonthly',
    ],
    dealt: 0,
  },
  { id: 2, uid: 'lovejunk7', variants: ['sofa.svg', 'fridge.svg'], dealt: 0 },
])

resource('/abtest', {
  GET: open((call) => {
    const uid = call.text('uid')
    const trial = trials.find((one) => one.uid === uid)
    return trial ? { variant: { variant: trial.variants[trial.dealt++ % trial.variants.length] } } : {}
  }),

  // The network only counts what is shown and chosen.
  POST: open((call) => {
    call.text('uid')
    call.text('variant')
  }),
})
