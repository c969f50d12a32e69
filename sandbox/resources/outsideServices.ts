/*
 * Registers local answers for requests that pages would otherwise send to outside services: a
 * donation script, a pixel, a video, advertisement pictures and a sign-in page. The pictures are
 * SVG built by one helper, and nothing is stored between requests. The sign-in page only shows a
 * link, which leads back to the address that the request gave.
 */
import { serve } from '../server/server'

// A stand-in for the payment provider's script. It asks for an amount and reports it; no money moves.
const SCRIPT = `
window.PayPal = {
  Donation: {
    Button: ({ hosted_button_id, image, onComplete }) => ({
      render(selector) {
        const button = Object.assign(document.createElement('img'), image)
        button.onclick = () => {
          const pounds = Number(hosted_button_id.slice(-4))
          const amt = prompt('Sandbox payment (' + hosted_button_id + '). How many pounds?', pounds <= 25 ? pounds : 5)
          if (amt) onComplete({ amt })
        }
        document.querySelector(selector).append(button)
      },
    }),
  },
}
`

serve('/provider/donate.js', () => ({ type: 'text/javascript', body: SCRIPT }))

const svg = (width: number, height: number, content = '') => ({
  type: 'image/svg+xml',
  body: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" font-family="sans-serif" text-anchor="middle" fill="#fff">${content}</svg>`,
})

serve('/provider/en_GB/i/scr/pixel.gif', () => svg(1, 1))

serve('/video/appeal', () =>
  svg(
    320,
    180,
    '<rect width="320" height="180" fill="#222"/><path d="M144 60l40 24-40 24z"/><text x="160" y="140" font-size="12">The appeal video plays here</text>',
  ),
)

serve('/lovejunk/', (file) => {
  // Two names pass: `sofa.svg` gives `sofa`, which becomes part of the slogan. Other files get no
  // picture.
  const item = file.match(/^(sofa|fridge)\.svg$/)?.[1]
  if (!item) return undefined
  return svg(
    402,
    200,
    `<rect width="402" height="200" rx="8" fill="#24505e"/><text x="201" y="92" font-size="28" font-weight="700">Old ${item} in the way?</text><text x="201" y="128" font-size="18">LoveJunk will take it away</text>`,
  )
})

serve('/yahoo/sign-in', (_, { query }) => {
  const back = new URL(query.get('redirect_uri') ?? '')
  // Must stay the value that POST /session accepts for `yahoocodelogin`, or the sign-in is refused
  // there.
  back.searchParams.set('code', 'sandbox')
  back.searchParams.set('state', query.get('state') ?? '')
  return {
    type: 'text/html',
    body: `<title>Yahoo</title><p>The sandbox's stand-in for Yahoo.</p><a href="${back}">Continue as a member</a>`,
  }
})
