// Writes src/assets/icons.svg: one sprite with the icons of src/utils/icons.ts. Run `npm run icons` after
// adding a name there.
import { readFileSync, writeFileSync } from 'node:fs'
import * as brands from '@fortawesome/free-brands-svg-icons'
import * as solid from '@fortawesome/free-solid-svg-icons'

const file = (path) => new URL(`../${path}`, import.meta.url)
const names = [...readFileSync(file('src/utils/icons.ts'), 'utf8').matchAll(/^ {2}'(.+)',$/gm)].map(
  ([, name]) => name,
)

const symbols = names.map((name) => {
  const set = name.startsWith('brands/') ? brands : solid
  const key = name.replace('brands/', '').replace(/(^|-)(.)/g, (_, dash, letter) => letter.toUpperCase())
  const [width, height, , , path] = set[`fa${key}`].icon
  return `<symbol id="icon-${name.replace('/', '-')}" viewBox="0 0 ${width} ${height}"><path d="${path}"/></symbol>`
})

writeFileSync(
  file('src/assets/icons.svg'),
  `<svg xmlns="http://www.w3.org/2000/svg">\n${symbols.join('\n')}\n</svg>\n`,
)
console.log(`${symbols.length} icons`)
