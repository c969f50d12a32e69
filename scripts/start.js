/*
 * Installs and builds only what is out of date, then serves the result. Installing comes first, as
 * the build runs from `node_modules`.
 */
import { buildSample, install, run } from './tools.js'

install()
buildSample()
console.log('Starting the app with its sample network. Ctrl+C stops it.\n')
run('npx', 'vite', 'preview', '--mode', 'sample', '--clearScreen', 'false')
