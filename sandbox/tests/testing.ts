import { createServer, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import axios from 'axios'
import { createApi } from '../../src/api'
import type { Me } from '../../src/records/user'
import { settings } from '../../src/utils/settings'
import { handle, restartNetwork } from '..'

let server: Server

/** Runs the sandbox for a test file, without a browser. Call it in `beforeAll`. */
export async function startSandbox() {
  restartNetwork(0)
  server = createServer(
    (request, response) => void handle(request, response, () => response.writeHead(404).end()),
  )
  await new Promise<void>((resolve) => server.listen(0, resolve))
  settings.apiHost = `http://localhost:${(server.address() as AddressInfo).port}`
  axios.defaults.adapter = 'http'
  // Without this tag, axios doesn't recognise the test environment's FormData.
  Object.defineProperty(FormData.prototype, Symbol.toStringTag, { value: 'FormData', configurable: true })
}

export const stopSandbox = () => server.close()

/** The app's own server clients, with somebody signed in. */
export async function clientsOf(who: string) {
  let user: Me | undefined
  const api = createApi({
    restored: Promise.resolve(),
    user: () => user,
    sessionId: () => undefined,
    pushAccepted: () => null,
    check: async () => {},
    suspended: () => false,
    maintenance: () => {},
    transferred: () => {},
    signedOut: () => (user = undefined),
  })
  const answer = await api.session.login({ email: `${who}@sandbox.test`, password: 'sandbox' })
  user = { ...answer.user!, persistent: answer.persistent }
  return api
}
