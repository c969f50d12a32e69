import type { ValueCode } from '../paymentProvider'

export interface AskButton {
  value?: ValueCode
  /** What the A/B test is told after a donation through this button, whatever was given. */
  score: number
}

interface Ask {
  phrase: string
  buttons: AskButton[]
}

const amounts = (...values: ValueCode[]) => values.map((value) => ({ value, score: Number(value) }))

const ONE_POUND = { phrase: 'please donate £1', buttons: amounts('1') }
const THREE_POUNDS = { phrase: 'please donate £3', buttons: amounts('3') }
const ANY_AMOUNT = { phrase: 'please donate what you can', buttons: [{ score: 5 }] }
const choiceOf = (...values: ValueCode[]) => ({ phrase: 'please donate', buttons: amounts(...values) })

const ASKS = new Map<string, Ask>([
  ['buttons1', ONE_POUND],
  ['link1', ONE_POUND],
  ['buttons3', THREE_POUNDS],
  ['link3', THREE_POUNDS],
  ['buttons1510', choiceOf('1', '5', '10')],
  ['quote', choiceOf('1', '5', '10')],
  ['buttons2510', choiceOf('2', '5', '10')],
  ['video', choiceOf('2', '5', '10')],
  ['buttons51025', choiceOf('5', '10', '25')],
  ['paypal1510minutes', { ...ANY_AMOUNT, buttons: amounts('1', '5', '10') }],
  ['whatyoucanrunning', { ...ANY_AMOUNT, buttons: [{ value: '1510', score: 5 }] }],
  ['buttonsmonthly', { ...ANY_AMOUNT, phrase: 'please set up a monthly donation' }],
])

/** The wording and the buttons of a variant of the A/B test. */
export const askOf = (variant: string): Ask => ASKS.get(variant) ?? ANY_AMOUNT
