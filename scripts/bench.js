// Runs the benchmarks. Arguments go to Playwright: `npm run bench -- lists -g pending`.
import { run } from './tools.js'

run('npx', 'playwright', 'test', '--reporter=list', ...process.argv.slice(2), '--project=bench')
