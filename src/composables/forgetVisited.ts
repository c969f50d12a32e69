import type { Router } from 'vue-router'

/**
 * Forgets the addresses visited in this tab, which can hold the keys of mailed links. The router keeps them in
 * `sessionStorage`, with their scroll positions. The present address gets a second history entry.
 */
export function forgetVisited(router: Router) {
  const entries = router.options.history
  const { position } = history.state
  // A push drops the positions of the entries that are numbered after the one that it comes from.
  history.replaceState({ ...history.state, position: -1 }, '')
  // Only with its own scrolling does the router add the present address.
  history.scrollRestoration = 'auto'
  entries.push(entries.location, { position: position + 1 })
  history.scrollRestoration = 'manual'
}
