import { buildIfChanged, install, run } from './tools.js'

install()
buildIfChanged()
console.log('Starting the app with its sample network. Ctrl+C stops it.\n')
run('npx', 'vite', 'preview', '--clearScreen', 'false')
