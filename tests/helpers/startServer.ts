import type { Server } from 'node:http'
import { preview, type InlineConfig } from 'vite'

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
  if (!compressed) http.prependListener('request', ({ headers }) => delete headers['accept-encoding'])
  return server
}
