import type { RouteLocationRaw, Router } from 'vue-router'

/**
 * Goes to a page and forgets the addresses visited in this tab, which can hold the keys of mailed links. The router
 * keeps them in `sessionStorage`, with their scroll positions.
 */
export async function pushAndForget(router: Router, to: RouteLocationRaw) {
  const { path, query, hash } = router.resolve(to)
  const { position } = history.state
  // A push drops the entries that are numbered after the one that it comes from.
  history.replaceState({ ...history.state, position: -1 }, '')
  // Only with its own scrolling does the router add the present address.
  history.scrollRestoration = 'auto'
  try {
    await router.push({ path, query, hash, state: { position: position + 1 }, force: true })
  } finally {
    history.scrollRestoration = 'manual'
  }
}
