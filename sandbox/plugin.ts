/*
 * Serves the sample network from inside Vite. `start` loads the sandbox and fills it, the
 * middleware passes requests to the loaded module, and both server hooks wait for `start` before
 * they add that middleware. The dev server also reloads on file changes; the preview server adds
 * the content policy.
 */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { runnerImport, type Connect, type Plugin, type PreviewServer, type ViteDevServer } from 'vite'
import type * as Sandbox from '.'

/**
 * Ends in a slash, so file names can be appended directly.
 */
const folder = fileURLToPath(new URL('.', import.meta.url))

const SIGN_INS = {
  moderator: 'a moderator, with work waiting',
  backup: 'a backup moderator',
  support: 'a Support volunteer',
  admin: 'an administrator',
  member: 'a member, with posts and chats',
  newcomer: 'a member without a community',
}

function printSignInsAfterUrls(server: ViteDevServer | PreviewServer) {
  const { printUrls } = server
  server.printUrls = () => {
    printUrls()
    const lines = Object.entries(SIGN_INS).map(
      ([name, role]) => `    ${`${name}@sandbox.test`.padEnd(24)}${role}`,
    )
    server.config.logger.info(['', '  Sign in with the password "sandbox" as:', ...lines, ''].join('\n'))
  }
}

/** The policy of the real web server. Browser tests notice what it forbids. */
function readPolicy() {
  const configuration = readFileSync(`${folder}../docs/nginx.conf`, 'utf8')
  // Joins the parts in file order, without the leading `$policy` by which a line extends the
  // earlier value.
  return Array.from(configuration.matchAll(/set \$policy "(?:\$policy)?(.*)"/g), ([, part]) => part).join('')
}

/** Runs the sample network inside the dev and the preview server. */
export function sandbox(): Plugin {
  let running: typeof Sandbox | undefined

  async function start() {
    const { module } = await runnerImport<typeof Sandbox>(`${folder}index.ts`, {
      configFile: false,
      logLevel: 'error',
    })
    module.restartNetwork(Number(process.env.SANDBOX_SCALE ?? 20))
    // Set only after the restart succeeded, so a failed reload leaves the previous module serving.
    running = module
  }

  const middleware: Connect.NextHandleFunction = (request, response, next) => {
    // Looks up `running` for each request, so a reload takes effect without registering the
    // middleware again.
    void running!.handle(request, response, next)
  }

  return {
    name: 'sandbox',
    // Each browser test starts with a fresh network.
    api: { restart: (scale?: number) => running!.restartNetwork(scale) },

    async configureServer(server) {
      await start()
      server.watcher.on('all', (_, file) => {
        // A file that is only half written must not take the server down.
        if (file.startsWith(folder))
          start().catch((error) => console.error('The sandbox was not reloaded:', error))
      })
      server.middlewares.use(middleware)
      printSignInsAfterUrls(server)
    },

    async configurePreviewServer(server) {
      await start()
      server.middlewares.use(middleware)
      // Read once, so a changed configuration needs a new preview server.
      const policy = readPolicy()
      server.middlewares.use((_, response, next) => {
        response.setHeader('Content-Security-Policy', policy)
        next()
      })
      printSignInsAfterUrls(server)
    },
  }
}
