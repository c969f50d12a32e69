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

serve('/provider/', (path) => (path === 'donate.js' ? { type: 'text/javascript', body: SCRIPT } : undefined))
