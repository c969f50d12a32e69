// Runs the benchmarks on a current build. Arguments go to Playwright: `npm run bench -- lists -g pending`.
import { buildIfChanged, run } from './tools.js'

buildIfChanged()
run('npx', 'playwright', 'test', '--reporter=list', ...process.argv.slice(2), '--project=bench')
