// Runs the benchmarks. Arguments go to Playwright: `npm run bench -- lists -g pending`.
import { run } from './tools.js'

const chosen = process.argv.slice(2)
// Another program may slow one down, so a figure above its limit is measured up to twice more.
run('npx', 'playwright', 'test', '--reporter=list', '--retries=2', ...chosen, '--project=bench')
