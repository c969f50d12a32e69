import { expect, it } from 'vitest'
import type { ModConfig } from '@/records/modconfig'
import { copyStdMsgs } from './stdmsgs'

it.each([
  ['[12,7,12]', [12, 7, 9]],
  ['["12",99]', [12, 7, 9]],
  ['[]', [7, 9, 12]],
  [undefined, [7, 9, 12]],
  ['not json', [7, 9, 12]],
  ['null', [7, 9, 12]],
])('orders the standard messages by %s', (messageorder, expected) => {
  const config = { messageorder, stdmsgs: [{ id: 7 }, { id: 9 }, { id: 12 }] } as ModConfig
  expect(copyStdMsgs(config).map(({ id }) => id)).toEqual(expected)
})
