import { itemSymbol } from '../data/itemSymbol'
import { rotations } from '../data/posts'
import { facePng } from '../server/facePng'
import { serve } from '../server/server'

const svg = (content: string, size = 256) => ({
  type: 'image/svg+xml',
  body: `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 256 256">${content}</svg>`,
})

// It keeps to the middle, since cards crop the top and bottom of a picture.
const symbol = (emoji: string) => `<text x="128" y="160" font-size="92" text-anchor="middle">${emoji}</text>`

const FLOOR = '<path d="M0 168h256v88H0z" fill="#fff" opacity=".5"/>'
const GROUP_SYMBOLS = ['🌳', '🏡', '🌻', '🏰', '🦆', '🍎', '🌾']

const hue = (seed: string) => [...seed].reduce((sum, letter) => (sum * 31 + letter.charCodeAt(0)) % 360, 7)

// Pictures of people, groups and items differ by colour. `missing` is not found, to test failing pictures.
serve('/pictures/', (path) => {
  if (path.startsWith('missing')) return undefined
  if (path.startsWith('face/')) return { type: 'image/png', body: facePng(hue(path)) }
  const background = `<rect width="256" height="256" fill="hsl(${hue(path)} 40% 82%)"/>`
  if (path.startsWith('post/')) {
    const turned = rotations.find((rotation) => rotation.path === `/pictures/${path}`)?.turned ?? 0
    const drawing = background + FLOOR + symbol(itemSymbol(path))
    return svg(`<g transform="rotate(${-turned} 128 128)">${drawing}</g>`, 600)
  }
  return svg(background + symbol(GROUP_SYMBOLS[hue(path) % GROUP_SYMBOLS.length]!))
})
