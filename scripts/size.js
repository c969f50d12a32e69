// Fails when the compressed script of the console's first screen is larger than the limit.
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { buildSample, root } from './tools.js'

const LIMIT = 180
const SCREEN = [
  'index.html',
  'src/pages/tendrix/index.vue',
  'src/components/console/dashboard/ModDashboard.vue',
]

buildSample()
const manifest = JSON.parse(readFileSync(join(root, 'dist-sample/.vite/manifest.json'), 'utf8'))
const chunks = new Set()

function add(name) {
  const chunk = manifest[name]
  if (!chunk) throw new Error(`The build has no ${name}`)
  if (chunks.has(chunk.file)) return
  chunks.add(chunk.file)
  chunk.imports?.forEach(add)
}
SCREEN.forEach(add)

const size =
  [...chunks].reduce((sum, file) => sum + gzipSync(readFileSync(join(root, 'dist-sample', file))).length, 0) /
  1000
console.log(
  `First console screen: ${size.toFixed(1)} kB of compressed script in ${chunks.size} files, limit ${LIMIT} kB`,
)
if (size > LIMIT) process.exit(1)
