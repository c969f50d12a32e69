import { serve } from '../server'

const svg = (content: string, size = 256) => ({
  type: 'image/svg+xml',
  body: `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 256 256">${content}</svg>`,
})

const text = (words: string, y = 140, size = 20) =>
  `<text x="128" y="${y}" font-family="sans-serif" font-size="${size}" text-anchor="middle" fill="#4a5a45">${words}</text>`

const hue = (seed: string) => [...seed].reduce((sum, letter) => sum * 31 + letter.charCodeAt(0), 7) % 360

// Faces, groups and things, told apart by colour. `missing` is missed, for pictures that must fail.
serve('/pictures/', (path) => {
  if (path.startsWith('missing')) return undefined
  const background = `<rect width="256" height="256" fill="hsl(${hue(path)} 45% 78%)"/>`
  const ink = `hsl(${hue(path)} 45% 40%)`
  if (path.startsWith('face/')) {
    return svg(
      `${background}<circle cx="128" cy="100" r="46" fill="${ink}"/><ellipse cx="128" cy="232" rx="84" ry="70" fill="${ink}"/>`,
    )
  }
  return svg(
    `${background}<path d="M48 200V96l80-44 80 44v104z" fill="${ink}" opacity=".7"/>${text(path.replace(/\W+/g, ' '), 236, 16)}`,
  )
})

serve('/tile/', (path) =>
  svg(
    `<rect width="256" height="256" fill="#eef3e6" stroke="#cfdcc2"/><path d="M0 90h256M170 0v256" stroke="#fff" stroke-width="9"/>${text(path.replace('.png', ''))}`,
  ),
)
