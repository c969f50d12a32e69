import prettier from 'eslint-config-prettier'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import typescript from 'typescript-eslint'

// The rooms of src/, from the top of the house to the bottom. Doors open downwards only.
const floors = [
  ['plugins'],
  ['pages'],
  ['layouts'],
  ['components'],
  ['composables'],
  ['store'],
  ['api', 'phone'],
  ['records', 'utils'],
]

const doors = floors.slice(1).flatMap((rooms, above) => {
  const way = `^(@/|(\\.\\./)+)(${floors
    .slice(0, above + 1)
    .flat()
    .join('|')})(/|$)`
  const message = 'Doors open downwards only: hand the value down instead.'
  const dynamic = `ImportExpression[source.value=/${way.replaceAll('/', '\\/')}/]`
  return {
    files: rooms.map((room) => `src/${room}/**/*.{ts,vue}`),
    rules: {
      'no-restricted-imports': ['error', { patterns: [{ regex: way, message }] }],
      'no-restricted-syntax': ['error', { selector: dynamic, message }],
    },
  }
})

export default typescript.config(
  { ignores: ['dist', 'android', 'ios', 'test-results', 'src/typed-router.d.ts'] },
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
      'no-undef': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { ignoreRestSiblings: true }],
    },
  },
  ...doors,
  prettier,
)
