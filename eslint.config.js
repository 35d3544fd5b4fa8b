import js from '@eslint/js'
import stylistic from '@stylistic/eslint-plugin'
import compat from 'eslint-plugin-compat'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** Who stands above whom: a folder imports only from those after it. */
const layers = ['pages', 'features', 'components', 'common', 'kit']

const phoneGlobals = ['window', 'document', 'navigator', 'localStorage', 'sessionStorage', 'indexedDB', 'location', 'history']

const importArrows = layers.map((layer, index) => ({
  files: [`src/${layer}/**/*.{ts,vue}`],
  rules: {
    'no-restricted-imports': ['error', {
      patterns: [
        ...layers.slice(0, index).map(above => ({
          group: [`@/${above}/*`],
          message: `${layer} never imports ${above}.`,
        })),
        { group: ['../../*'], message: 'Write imports across folders with "@/".' },
        ...(layer === 'kit' ? [] : [{ group: ['@capacitor/*', '@capacitor-*/*'], message: 'Only the kit talks to the phone.' }]),
      ],
    }],
  },
}))

export default ts.config(
  { ignores: ['dist*', 'android', 'ios', 'node_modules', 'src/components.d.ts', 'test-results', 'playwright-report'] },
  js.configs.recommended,
  ...ts.configs.recommended,
  ...vue.configs['flat/recommended'],
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    plugins: { stylistic },
    rules: {
      'stylistic/semi': ['error', 'never'],
      'stylistic/quotes': ['error', 'single', { avoidEscape: true }],
      'stylistic/comma-dangle': ['error', 'always-multiline'],
      'stylistic/no-trailing-spaces': 'error',
      'stylistic/max-len': ['error', { code: 140, ignoreRegExpLiterals: true, ignoreUrls: true }],
      'no-undef': 'off',
      'no-empty-pattern': ['error', { allowObjectPatternsAsParameters: true }],
      'vue/multi-word-component-names': 'off',
      'vue/max-attributes-per-line': 'off',
      'vue/singleline-html-element-content-newline': 'off',
      'vue/html-self-closing': ['warn', { html: { void: 'any' } }],
      'vue/require-default-prop': 'off',
      'vue/no-v-html': 'error',
    },
  },
  ...importArrows,
  {
    // Names what the oldest phones in package.json lack, save for what src/polyfills.ts gives them.
    ...compat.configs['flat/recommended'],
    files: ['src/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    settings: { lintAllEsApis: true, polyfills: ['Object.hasOwn'] },
  },
  {
    files: ['src/{pages,features,components,common}/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-globals': ['error', ...phoneGlobals.map(name => ({ name, message: 'Only the kit touches the browser.' }))],
    },
  },
)
