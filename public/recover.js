// Starts the app again if its script, or one that this needs, did not load: a new version was just being copied, or the
// browser has kept something else in its place.
addEventListener('load', async () => {
  const TRIED = 'recovering'
  const addresses = (elements) =>
    Array.from(document.querySelectorAll(elements), ({ src, href }) => src || href)
  try {
    // What has loaded is not loaded again.
    await Promise.all(addresses('script[type=module]').map((address) => import(address)))
    sessionStorage.removeItem(TRIED)
  } catch {
    if (sessionStorage.getItem(TRIED)) {
      // Whoever tries again begins anew, since the browser may have kept wrong files this time too.
      sessionStorage.removeItem(TRIED)
      document.querySelector('#start p').textContent = "Sorry, this page didn't load. Please try again later."
      return
    }
    sessionStorage.setItem(TRIED, 'yes')
    const files = addresses('script[src], link[rel=modulepreload], link[rel=stylesheet]')
    await Promise.allSettled(files.map((file) => fetch(file, { cache: 'reload' })))
    location.reload()
  }
})
