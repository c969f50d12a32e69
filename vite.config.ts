import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import VueRouter from 'vue-router/vite'
import { defineConfig } from 'vite'
import { sandbox } from './sandbox/plugin.ts'

const port = Number(process.env.PORT) || 3000

export default defineConfig(({ command, mode }) => ({
  // Servers on different ports don't disturb each other.
  cacheDir: `node_modules/.vite/${port}`,
  // Settings of the build are read by src/utils/settings.ts.
  envPrefix: 'TENDRIX_',
  define: { __BUILD_DATE__: JSON.stringify(new Date().toISOString()) },
  resolve: { alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) } },
  plugins: [
    VueRouter({
      routesFolder: 'src/pages',
      caseSensitive: true,
      dts: 'src/typed-router.d.ts',
      // The page of controls is for those who build them, and for its tests.
      exclude: ['**/*.test.ts', ...(command === 'build' && mode !== 'controls' ? ['**/controls.vue'] : [])],
    }),
    vue(),
    // The unit tests start their own, where they need it.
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
  preview: { port, strictPort: true },
  // One style sheet: many small ones, each waited for, hold up the first screen.
  build: {
    cssCodeSplit: false,
    outDir: process.env.OUT_DIR || 'dist',
    emptyOutDir: true,
    manifest: true,
    target: 'es2022',
  },
}))
