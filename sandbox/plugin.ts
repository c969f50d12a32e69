import { fileURLToPath } from 'node:url'
import { runnerImport, type Connect, type Logger, type Plugin } from 'vite'
import type * as Sandbox from '.'

const folder = fileURLToPath(new URL('.', import.meta.url))

const SIGN_INS = ['moderator', 'backup', 'support', 'admin', 'member', 'newcomer']

/** Runs the sample network inside the dev and the preview server. */
export function sandbox(): Plugin {
  let running: typeof Sandbox | undefined

  async function start() {
    const { module } = await runnerImport<typeof Sandbox>(`${folder}index.ts`, {
      configFile: false,
      logLevel: 'error',
    })
    module.restartNetwork(Number(process.env.SANDBOX_SCALE ?? 20))
    running = module
  }

  const middleware: Connect.NextHandleFunction = (request, response, next) => {
    void running!.handle(request, response, next)
  }

  const announce = (logger: Logger) => () =>
    logger.info(
      `  Sandbox sign-ins, password "sandbox": ${SIGN_INS.map((name) => `${name}@sandbox.test`).join(', ')}`,
    )

  return {
    name: 'sandbox',
    // Browser tests start each from a fresh network.
    api: { restart: (scale?: number) => running!.restartNetwork(scale) },

    async configureServer(server) {
      await start()
      server.watcher.on('all', (_, file) => {
        // A file that is only half written must not take the server down.
        if (file.startsWith(folder))
          start().catch((error) => console.error('Sandbox goes on as it was:', error))
      })
      server.middlewares.use(middleware)
      server.httpServer?.once('listening', announce(server.config.logger))
    },

    async configurePreviewServer(server) {
      await start()
      server.middlewares.use(middleware)
      server.httpServer.once('listening', announce(server.config.logger))
    },
  }
}
