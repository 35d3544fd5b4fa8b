import js from '@eslint/js'
import stylistic from '@stylistic/eslint-plugin'
import compat from 'eslint-plugin-compat'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** Who stands above whom: a folder imports only from those after it. */
const layers = ['pages', 'features', 'components', 'common', 'kit']

const phoneGlobals = ['window', 'document', 'navigator', 'localStorage', 'sessionStorage', 'indexedDB', 'location', 'history']

/** The features on which the others stand, in order; each imports only from those before it. */
const groundFeatures = ['account', 'organisation', 'approvalFlow']

const phonePlugins = ['@capacitor/*', '@capacitor-*/*', '@capawesome/*', '@capgo/*', '@aparajita/*', 'capacitor-*']

function arrows(layer, folder, forbidden) {
  const above = layers.slice(0, layers.indexOf(layer))
  const patterns = [
    ...above.map(name => ({ group: [`@/${name}/*`], message: `${layer} never imports ${name}.` })),
    { group: ['../../*'], message: 'Write imports across folders with "@/".' },
    ...(layer === 'kit' ? [] : [{ group: phonePlugins, message: 'Only the kit talks to the phone.' }]),
    ...forbidden,
  ]
  const rules = { 'no-restricted-imports': ['error', { patterns }] }
  if (above.length) {
    rules['no-restricted-syntax'] = ['error', {
      selector: `ImportExpression[source.value=/^@\\/(${above.join('|')})\\//]`,
      message: `${layer} imports only from the folders below it.`,
    }]
  }
  return { files: [`src/${folder}/**/*.{ts,vue}`], rules }
}

const importArrows = [
  ...layers.map(layer => arrows(layer, layer, [])),
  ...groundFeatures.map((feature, index) => arrows('features', `features/${feature}`, [{
    group: ['@/features/*/*', ...groundFeatures.slice(0, index + 1).map(earlier => `!@/features/${earlier}/*`)],
    message: `${feature} is the ground for later features and never imports them.`,
  }])),
]

/** Only these cover the page from wherever they are written, and close on the back key. */
const popups = {
  files: ['src/{pages,features}/**/*.vue'],
  rules: {
    'vue/no-restricted-syntax': ['error', {
      selector: 'VElement[rawName=/^van-(popup|dialog|action-sheet)$/]',
      message: 'Use PagePopup, AgreeRejectDialog, or a question of kit/feedback.',
    }],
  },
}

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
  popups,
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
