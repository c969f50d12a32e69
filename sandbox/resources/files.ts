// Stand-ins for the pictures, documents and videos of the information pages.
import { chance } from '../data/figures'
import { serve } from '../server/server'

/**
 * These names would also pass the test for pictures further down and be drawn as landscapes, so
 * they are looked up first.
 */
const LOGOS: Record<string, string> = {
  'en-play-badge.png': 'Google Play',
  'app-store-black-sm.png': 'App Store',
  'krystal.png': 'Krystal',
  'mythic-beasts.png': 'Mythic Beasts',
}

/** The words of a file's name: "councils/CumbriaBath.jpg" gives "Cumbria Bath". */
const nameOf = (path: string) =>
  path
    .replace(/^.*\/|\.\w+$/g, '')
    .replace(/([a-z])([A-Z\d])/g, '$1 $2')
    .replace(/(%\w\w|[\W_])+/g, ' ')

// Without a size of its own, it fills a box of any shape.
const svg = (content: string) => ({
  type: 'image/svg+xml',
  body: `<svg xmlns="http://www.w3.org/2000/svg" font-family="sans-serif" text-anchor="middle">${content}</svg>`,
})

/**
 * Below a width of about 123px, 13vw is less than 16px, so the words shrink with the picture.
 */
const sign = (words: string) =>
  svg(
    `<rect width="100%" height="100%" fill="#222"/><text x="50%" y="50%" dy="0.35em" fill="#fff" style="font-size: min(16px, 13vw)">${words}</text>`,
  )

function landscape(name: string) {
  // The same name gives the same seed, and so do the same letters in another order: "AB" and "BA"
  // both add up to 131. A chance from 0 to 1 keeps the hue between 70 and 210.
  const hue = Math.round(70 + 140 * chance([...name].reduce((sum, letter) => sum + letter.charCodeAt(0), 0)))
  const colour = (lightness: number) => `hsl(${hue} 35% ${lightness}%)`
  // A name of 20 letters is set at 160 / 20 = 8vw, at most 14px, so longer names get smaller type
  // instead of running over the edge.
  return svg(`
    <rect width="100%" height="100%" fill="${colour(90)}"/>
    <circle cx="78%" cy="26%" r="8%" fill="#fff"/>
    <ellipse cx="20%" cy="100%" rx="60%" ry="50%" fill="${colour(79)}"/>
    <ellipse cx="85%" cy="105%" rx="65%" ry="42%" fill="${colour(70)}"/>
    <text x="50%" y="90%" fill="${colour(20)}" style="font-size: min(14px, ${160 / name.length}vw)">${name}</text>`)
}

serve('/files/', (path) => {
  const logo = LOGOS[path]
  if (logo) return sign(logo)
  if (/\.(png|jpg|svg)$/i.test(path)) return landscape(nameOf(path))
  return { type: 'text/plain', body: `The sandbox's stand-in for the document "${nameOf(path)}".` }
})

for (const video of ['promotional', 'essex', 'children'])
  serve(`/video/${video}`, () => sign('The video plays here'))
