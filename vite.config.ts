import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import VueRouter from 'vue-router/vite'
import { defineConfig, type Plugin } from 'vite'
import { sandbox } from './sandbox/plugin.ts'
import { groups } from './scripts/chunks.ts'
import { settings } from './scripts/settings.ts'
import { wrapChangingTexts } from './scripts/wrapChangingTexts.ts'

const LICENSES = 'licenses.txt'
const port = Number(process.env.PORT) || 3000

/** Puts the icons into the page, because drawing one from another file is several times slower. */
const inlineIcons: Plugin = {
  name: 'inline-icons',
  transformIndexHtml: () => [
    {
      tag: 'div',
      attrs: { hidden: true },
      children: readFileSync(new URL('./src/assets/icons.svg', import.meta.url), 'utf8'),
      injectTo: 'body',
    },
  ],
}

/** Leaves out how axios sends requests without `XMLHttpRequest`: it would try at each start what the browser can do. */
const onlyXhr: Plugin = {
  name: 'only-xhr',
  enforce: 'pre',
  load: (id) =>
    id.endsWith('/axios/lib/adapters/fetch.js')
      ? 'export const getFetch = () => false, isFetchAdapter = () => false'
      : undefined,
}

/** Has `fetchFirst` fetch the code that is imported on demand. */
const safeImports: Plugin = {
  name: 'safe-imports',
  transform: {
    filter: { id: /vite\/preload-helper/ },
    handler: (code) => `
      import { fetchFirst } from '@/utils/fetchFirst'
      ${code.replace('export const __vitePreload =', 'const load =')}
      export const __vitePreload = (...request) => load(...fetchFirst(...request))`,
  },
}

/** Adds what is built in without being a script, which the list of licences leaves out. */
const moreLicenses: Plugin = {
  name: 'more-licenses',
  apply: 'build',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      const list = bundle[LICENSES]
      if (list?.type !== 'asset') throw new Error(`The build has no ${LICENSES}`)
      for (const file of ['bootstrap/LICENSE', '@fortawesome/free-solid-svg-icons/LICENSE.txt']) {
        const text = readFileSync(new URL(`./node_modules/${file}`, import.meta.url), 'utf8')
        list.source += `\n## ${file.replace(/\/LICENSE.*/, '')}\n\n${text}`
      }
    },
  },
}

/**
 * Starts `preload.ts` beside the app. The style sheet is linked behind the sign that the app is loading, which would wait
 * for it otherwise; the app itself does wait.
 */
const quickStart: Plugin = {
  name: 'quick-start',
  apply: 'build',
  transformIndexHtml: {
    order: 'post',
    handler(html, { bundle }) {
      const { fileName } = Object.values(bundle!).find(
        (chunk) => chunk.type === 'chunk' && chunk.facadeModuleId?.endsWith('/src/preload.ts'),
      )!
      const [sheet] = html.match(/ *<link rel="stylesheet".*\n/)!
      return html
        .replace(sheet, '')
        .replace(
          '</head>',
          `  <script type="module" async crossorigin src="/${fileName}"></script>\n  </head>`,
        )
        .replace('    <div id="app">', `${sheet}    <div id="app">`)
    },
  },
}

export default defineConfig(({ command, mode }) => ({
  // One cache per port, so that several dev servers can run at once.
  cacheDir: `node_modules/.vite/${port}`,
  define: { __BUILD_DATE__: JSON.stringify(new Date().toISOString()) },
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [
    VueRouter({
      routesFolder: 'src/pages',
      caseSensitive: true,
      // Tests run beside the type check, so they must not rewrite the file that it reads.
      dts: !['controls', 'test'].includes(mode) && 'src/typed-router.d.ts',
      // The gallery of controls is only for development and for its own tests.
      exclude: ['**/*.test.ts', ...(command === 'build' && mode !== 'controls' ? ['**/controls.vue'] : [])],
    }),
    vue({ template: { compilerOptions: { nodeTransforms: [wrapChangingTexts] } } }),
    settings(),
    inlineIcons,
    onlyXhr,
    safeImports,
    moreLicenses,
    quickStart,
    // Unit tests that need a sandbox start their own.
    !process.env.VITEST && sandbox(),
  ],
  // Bootstrap 5 is written for an older Sass.
  css: {
    preprocessorOptions: {
      scss: {
        silenceDeprecations: ['import', 'color-functions', 'global-builtin', 'if-function'],
        quietDeps: true,
      },
    },
  },
  server: { port, strictPort: true },
  // A web server in front of the sample network passes on the name of its own host.
  preview: { port, strictPort: true, allowedHosts: true },
  // One style sheet, because waiting for many small ones delays the first screen.
  build: {
    cssCodeSplit: false,
    outDir: mode === 'sample' ? 'dist-sample' : 'dist',
    emptyOutDir: true,
    manifest: true,
    license: { fileName: LICENSES },
    rolldownOptions: {
      input: { index: 'index.html', preload: 'src/preload.ts' },
      output: { codeSplitting: { groups } },
    },
    // The oldest web views, which capacitor.config.ts and scripts/phone.js declare too.
    target: ['chrome111', 'ios16.4'],
  },
}))
