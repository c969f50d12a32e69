import { buildIfChanged, install, run } from './tools.js'

install()
buildIfChanged()
run('npx', 'vite', 'preview')
