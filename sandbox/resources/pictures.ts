import { rotations } from '../data/posts'
import { facePng } from '../server/facePng'
import { serve } from '../server/server'

const svg = (content: string, size = 256) => ({
  type: 'image/svg+xml',
  body: `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 256 256">${content}</svg>`,
})

const text = (words: string, y = 140, size = 20) =>
  `<text x="128" y="${y}" font-family="sans-serif" font-size="${size}" text-anchor="middle" fill="#4a5a45">${words}</text>`

const hue = (seed: string) => [...seed].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) % 360

// The first drawing that matches an item's name is used; the box is the fallback.
const SHAPES: [suits: RegExp, path: string][] = [
  [/chair|stool|sofa|seat/, 'M84 44h16v76h72v84h-14v-44H98v44H84z'],
  [/lamp|light/, 'M92 52h72l22 66H70zM122 118h12v74h28v12H94v-12h28z'],
  [
    /case|shel|drawer|ladder|frame|rack/,
    'M70 48h116v156h-12v-14H82v14H70zM82 60v28h92V60zM82 100v28h92v-28zM82 140v38h92v-38z',
  ],
  [
    /jar|pot|kettle|vase|guitar/,
    'M104 48h48v18c0 26 30 40 30 82 0 34-20 56-54 56s-54-22-54-56c0-42 30-56 30-82z',
  ],
  [/table|desk/, 'M40 92h176v18h-12v94h-14v-94H66v94H52v-94H40z'],
  [/(?:)/, 'M62 98l66-26 66 26v78l-66 28-66-28zM128 124l54-22-54-20-54 20z'],
]

// Pictures of people, groups and items differ by colour. `missing` is not found, to test failing pictures.
serve('/pictures/', (path) => {
  if (path.startsWith('missing')) return undefined
  if (path.startsWith('face/')) return { type: 'image/png', body: facePng(hue(path)) }
  const background = `<rect width="256" height="256" fill="hsl(${hue(path)} 45% 78%)"/>`
  const ink = `hsl(${hue(path)} 45% 40%)`
  if (path.startsWith('post/')) {
    const name = path.slice(5).replace('.svg', '').replaceAll('-', ' ')
    const [, shape] = SHAPES.find(([suits]) => suits.test(name))!
    const turned = rotations.find((rotation) => rotation.path === `/pictures/${path}`)?.turned ?? 0
    return svg(
      `<g transform="rotate(${-turned} 128 128)">${background}<path d="M0 196h256v60H0z" fill="#fff" opacity=".45"/><path d="${shape}" fill="${ink}" fill-rule="evenodd"/>${text(name, 236, 18)}</g>`,
      600,
    )
  }
  return svg(
    `${background}<path d="M48 200V96l80-44 80 44v104z" fill="${ink}" opacity=".7"/>${text(path.replace(/\W+/g, ' '), 236, 16)}`,
  )
})
