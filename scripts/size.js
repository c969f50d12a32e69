// Fails when all that the console's first screen downloads is larger than the limit, compressed.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { buildSample, root } from './tools.js'

const LIMIT = 240
const PARTS = [
  'index.html',
  'style.css',
  'src/pages/tendrix/index.vue',
  'src/components/console/dashboard/ModDashboard.vue',
]

buildSample()
const read = (file) => readFileSync(join(root, 'dist-sample', file))
const manifest = JSON.parse(read('.vite/manifest.json'))
// The manifest lists scripts and styles, not the page.
const files = new Set(['index.html'])

function add(name) {
  const part = manifest[name]
  if (!part) throw new Error(`The build has no ${name}`)
  if (files.has(part.file)) return
  files.add(part.file)
  part.imports?.forEach(add)
}
PARTS.forEach(add)

const size = [...files].reduce((sum, file) => sum + gzipSync(read(file)).length, 0) / 1000
console.log(
  `First console screen: ${size.toFixed(1)} kB compressed in ${files.size} files, limit ${LIMIT} kB`,
)
if (size > LIMIT) process.exit(1)
