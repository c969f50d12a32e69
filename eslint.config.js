/*
 * Builds the lint rules, chief among them that code in src/ imports only downwards through LAYERS.
 * For each layer below the top, restrict turns the folders above it into a pattern that forbids
 * static and dynamic imports. Where several blocks set the same rule for a file, the last one's
 * options replace the earlier ones, so each block states its full list and their order matters.
 */
import { readdirSync } from 'node:fs'
import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import typescript from 'typescript-eslint'

// The layers of src/, from the top down. A layer imports only from those below it.
const LAYERS = [
  ['plugins'],
  ['pages'],
  ['layouts'],
  ['components'],
  ['composables'],
  ['store'],
  ['api', 'phone'],
  ['records', 'utils'],
]
const MODERATOR_AREAS = [
  'console',
  'modposts',
  'modmembers',
  'modsettings',
  'logs',
  'support',
  'areas',
  'review',
]

/**
 * With ['pages'] it matches '@/pages/x' and '../../pages', but not '@/pagesOld', because a slash
 * or the end must follow the name.
 */
const importOf = (folders, parent = '') => `^(@/${parent}|(\\.\\./)+)(${folders.join('|')})(/|$)`

/** Forbids imports of higher layers, static and dynamic, and static imports that match `more`. */
function restrict(layer, more = []) {
  // For layer 2, layouts, this takes plugins and pages; folders that share a layer may import each
  // other.
  const regex = importOf(LAYERS.slice(0, layer).flat())
  const message = 'A layer imports only from the layers below it.'
  return {
    'no-restricted-imports': ['error', { patterns: [{ regex, message }, ...more] }],
    'no-restricted-syntax': [
      'error',
      { selector: `ImportExpression[source.value=/${regex.replaceAll('/', '\\/')}/]`, message },
    ],
  }
}

const sources = (folders) => folders.map((folder) => `src/${folder}/**/*.{ts,vue}`)
const components = LAYERS.findIndex(([folder]) => folder === 'components')
/**
 * Read from disk, so a new area is closed to the widgets without being listed here.
 */
const otherAreas = readdirSync(new URL('src/components', import.meta.url)).filter(
  (area) => area !== 'widgets',
)

/**
 * The slice drops plugins, so index 0 is pages and above + 1 is its place in LAYERS.
 */
const layers = [
  ...LAYERS.slice(1).map((folders, above) => ({ files: sources(folders), rules: restrict(above + 1) })),
  {
    files: sources(['components']),
    ignores: sources([...MODERATOR_AREAS, 'gallery'].map((area) => `components/${area}`)),
    rules: restrict(components, [
      {
        regex: importOf(MODERATOR_AREAS, 'components/'),
        message: "A members' area loads a moderators' component only on demand.",
      },
    ]),
  },
  {
    files: sources(['components/widgets']),
    rules: restrict(components, [
      { regex: importOf(otherAreas, 'components/'), message: 'Widgets import no other area.' },
    ]),
  },
]

/**
 * prettier stays last, since it switches off formatting rules that earlier entries turn on.
 */
export default typescript.config(
  { ignores: ['dist*', 'android', 'ios', 'test-results', 'src/typed-router.d.ts'] },
  typescript.configs.recommended,
  vue.configs['flat/recommended'],
  {
    languageOptions: {
      globals: { ...globals.browser, ...globals.node },
      parserOptions: { parser: typescript.parser },
    },
    rules: {
      'vue/multi-word-component-names': 'off',
      'vue/require-default-prop': 'off',
      'vue/no-v-html': 'error',
      'vue/no-restricted-syntax': [
        'error',
        {
          selector:
            'VElement[rawName=/^(input|textarea)$/] > VStartTag:not(:has(VAttribute[key.name="type"][value.value=/^(checkbox|radio|month)$/])) > VAttribute[key.name.name="model"]',
          message: 'It waits for the end of the word that a phone composes: use BFormInput or BFormTextarea.',
        },
      ],
      'no-undef': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
    },
  },
  ...layers,
  prettier,
)
