// All that a change must pass, cheapest first. A failure ends the run.
import { chromium, install, run } from './tools.js'

install()
run('npx', 'prettier', '--check', '--log-level', 'warn', '.')
run('npx', 'eslint', '.', '--max-warnings', '0')
// The build also writes the types of the routes.
run('npx', 'vite', 'build', '--logLevel', 'warn')
run('npx', 'vue-tsc', '--noEmit')
run('npx', 'vitest', 'run')
run('node', 'scripts/size.js')
process.env.CHROMIUM = chromium()
run('npx', 'playwright', 'test', '--project=browser')
