// Fails when a first visit has to load more than its limit, or in more rounds. On a slow phone line
// each 10 kB cost 60 ms, and each round half a second.
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { buildSample, root } from './tools.js'

/** How many files a browser asks a server for at a time over HTTP/1.1. */
const AT_ONCE = 6
const MAX_ROUNDS = 3

// The frame is named as in chunks.ts. What one comes for should need no round of its own.
const VISITS = [
  {
    name: 'shared post',
    limit: 255,
    page: ['members', 'src/pages/message/[[id]].vue'],
    content: 'src/components/posts/MessageExpanded.vue',
  },
  {
    name: 'pending queue',
    limit: 255,
    page: ['console', 'src/pages/tendrix/messages/pending/[[id]].vue'],
    content: 'src/components/modposts/card/ModMessage.vue',
  },
  {
    name: 'Browse',
    limit: 280,
    page: ['members', 'src/pages/browse/[[term]].vue'],
    content: 'src/components/posts/MessageSummary.vue',
  },
]

buildSample()
const read = (file) => readFileSync(join(root, 'dist-sample', file))
const manifest = JSON.parse(read('.vite/manifest.json'))
const sizeOf = (file) => gzipSync(read(file)).length / 1000

function measure({ page, content }) {
  // The manifest lists scripts and styles, not the page that names them.
  const loaded = new Set(['index.html'])
  let rounds = 1

  function load(...names) {
    const before = loaded.size
    const add = (name) => {
      const chunk = manifest[name] ?? Object.values(manifest).find((one) => one.name === name)
      if (!chunk) throw new Error(`The build has no ${name}`)
      if (loaded.has(chunk.file)) return
      loaded.add(chunk.file)
      chunk.imports?.forEach(add)
    }
    names.forEach(add)
    rounds += Math.ceil((loaded.size - before) / AT_ONCE)
  }

  load('index.html', 'src/preload.ts', 'style.css')
  load(...page)
  if (!existsSync(join(root, content))) throw new Error(`There is no ${content}`)
  // Otherwise it comes in a file with others.
  if (manifest[content]) load(content)
  return { rounds, size: [...loaded].reduce((sum, file) => sum + sizeOf(file), 0) }
}

const results = VISITS.map((visit) => ({ ...visit, ...measure(visit) }))
const describe = ({ name, size, limit, rounds }) =>
  `${name} ${size.toFixed(1)} of ${limit} kB in ${rounds} rounds`
console.log(`First visits: ${results.map(describe).join(', ')}`)
if (results.some(({ size, limit, rounds }) => size > limit || rounds > MAX_ROUNDS)) process.exit(1)
