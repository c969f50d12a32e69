// Writes src/assets/icons.svg: one sprite with the icons of src/utils/icons.ts. Run `npm run icons` after
// adding a name there.
import { readFileSync, writeFileSync } from 'node:fs'
import * as brands from '@fortawesome/free-brands-svg-icons'
import * as solid from '@fortawesome/free-solid-svg-icons'

const file = (path) => new URL(`../${path}`, import.meta.url)
const names = [...readFileSync(file('src/utils/icons.ts'), 'utf8').matchAll(/^ {2}'(.+)',$/gm)].map(
  ([, name]) => name,
)

const LENGTHS = { m: 2, l: 2, h: 1, v: 1, c: 6, s: 4, q: 4, a: 7, z: 0 }

/**
 * Rounds a path to whole units, of which an icon is 512 high. It looks the same, and the sprite, which is part of the
 * page, gets a third smaller. Each point is rounded where it stands, so that the differences don't add up.
 */
function roundPath(path) {
  let exact = [0, 0]
  let drawn = [0, 0]
  let start = exact
  let result = ''
  for (const [, letter, list] of path.matchAll(/([a-z])([^a-z]*)/gi)) {
    const command = letter.toLowerCase()
    const numbers = list.match(/-?(\d*\.\d+|\d+)/g)?.map(Number) ?? []
    const length = LENGTHS[command]
    if (length ? numbers.length % length : numbers.length) throw new Error(`Can't read ${letter}${list}`)
    if (command === 'z') {
      exact = start
      drawn = exact.map(Math.round)
      result += 'z'
    }
    for (let i = 0; i < numbers.length; i += length) {
      const from = letter === command ? exact : [0, 0]
      const fixed = command === 'a' ? numbers.slice(i, i + 5) : []
      const coordinates = numbers.slice(i + fixed.length, i + length)
      const axis = (index) => (command === 'v' ? 1 : index % 2)
      const points = coordinates.map((number, index) => number + from[axis(index)])
      const moves = points.map((number, index) => Math.round(number) - drawn[axis(index)])
      if (command === 'h') exact = [points[0], exact[1]]
      else if (command === 'v') exact = [exact[0], points[0]]
      else exact = points.slice(-2)
      drawn = exact.map(Math.round)
      if (command === 'm' && !i) start = exact
      result += (command === 'm' && i ? 'l' : command) + [...fixed, ...moves].join(' ').replaceAll(' -', '-')
    }
  }
  return result
}

const symbols = names.map((name) => {
  const set = name.startsWith('brands/') ? brands : solid
  const key = name.replace('brands/', '').replace(/(^|-)(.)/g, (_, dash, letter) => letter.toUpperCase())
  const [width, height, , , path] = set[`fa${key}`].icon
  return `<symbol id="icon-${name.replace('/', '-')}" viewBox="0 0 ${width} ${height}"><path d="${roundPath(path)}"/></symbol>`
})

writeFileSync(
  file('src/assets/icons.svg'),
  `<svg xmlns="http://www.w3.org/2000/svg">\n${symbols.join('\n')}\n</svg>\n`,
)
console.log(`${symbols.length} icons`)
