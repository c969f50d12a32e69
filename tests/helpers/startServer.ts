import type { RequestListener, Server } from 'node:http'
import { preview, type InlineConfig } from 'vite'

/** Up to so many milliseconds are added to some requests, which finds tests that pass only on a quick machine. */
const LATENESS = Number(process.env.TEST_LATENESS ?? 0)

/** Requests come in another order than they were sent, as on a bad connection. */
function delayRequests(server: Server) {
  const [answer] = server.listeners('request') as RequestListener[]
  server.removeListener('request', answer!)
  server.on('request', (request, response) => {
    const isLate = Math.random() < 0.3
    // One that was given up would reach the network of the next test.
    const receive = () => !request.destroyed && answer!(request, response)
    setTimeout(receive, Math.random() * (isLate ? LATENESS : 30))
  })
}

/** Serves a build and the sandbox on a free port. Only the benchmarks need its files `compressed`. */
export async function startServer(config: InlineConfig, { compressed = false } = {}) {
  const server = await preview({
    mode: 'sample',
    logLevel: 'error',
    ...config,
    preview: { port: 0, strictPort: false },
  })
  const http = server.httpServer as Server
  // A connection that the server closes just as a test uses it again fails that request.
  http.keepAliveTimeout = 0
  if (LATENESS) delayRequests(http)
  if (!compressed) http.prependListener('request', ({ headers }) => delete headers['accept-encoding'])
  return server
}
