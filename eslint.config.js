import js from '@eslint/js'
import stylistic from '@stylistic/eslint-plugin'
import boundaries from 'eslint-plugin-boundaries'
import compat from 'eslint-plugin-compat'
import { importX } from 'eslint-plugin-import-x'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'

/** The house from the ground up: what stands on a floor imports only from itself and from the floors below. */
const floors = {
  kit: 'src/kit',
  common: 'src/common',
  components: 'src/components',
  // The features on which the others stand.
  account: 'src/features/account',
  organisation: 'src/features/organisation',
  approvalFlow: 'src/features/approvalFlow',
  siteEntry: 'src/features/siteEntry',
  project: 'src/features/project',
  sheets: 'src/features/sheets',
  features: 'src/features/*',
  pages: 'src/pages',
  start: 'src',
}
const names = Object.keys(floors)

const phonePlugins = ['@capacitor/*', '@capacitor-*/*', '@capawesome/*', '@capgo/*', '@aparajita/*', '@whiteguru/*', 'capacitor-*']
const phoneGlobals = ['window', 'self', 'document', 'navigator', 'localStorage', 'sessionStorage', 'indexedDB', 'location', 'history']

const on = types => ({ element: { types } })
const never = (from, what, instead) => ({ from: on(from), disallow: what, message: instead })
const oneWay = `Imports run one way: ${names.toReversed().join(' → ')}. Move what both need further down.`
const noShare = 'App and stand-in share no code, so that one mistake can\'t hide in both. Write it on each side.'

/** Who never imports what, and what to do instead. Where several match, the last one decides. */
const policies = [
  // The Word preview is built by itself, without "@/".
  never('!start', { dependency: { source: '../**' } }, 'Write imports across folders with "@/".'),
  ...names.map((floor, index) => never(floor, { to: on(names.slice(index)) }, oneWay)),
  // The files of a folder belong together; pages don't.
  { from: on('!pages'), allow: { dependency: { relationship: { to: 'internal' } } } },
  { allow: { dependency: { source: '@/config' } } },
  never('pages', { dependency: { source: '@/common/api' } }, 'The server\'s answers enter in a feature. Ask there.'),
  never('!kit', { to: { module: { source: phonePlugins } } }, 'Only the kit talks to the phone. Use one of its modules, or widen it.'),
  never('!kit', { to: { module: { source: 'vant' } }, dependency: { kind: 'value' } },
    'Templates know the controls by name; toasts and questions come from "@/kit/feedback".'),
  never('server', { to: on(names) }, noShare),
  never(names, { to: on('server') }, noShare),
]

const arrows = {
  files: ['{src,server}/**/*.{ts,vue}'],
  plugins: { boundaries },
  settings: {
    'import/resolver': { typescript: true },
    'boundaries/elements': Object.entries({ ...floors, server: 'server' })
      .map(([type, pattern]) => ({ type, pattern, partialMatch: false })),
  },
  rules: { 'boundaries/dependencies': ['error', { default: 'allow', checkAllOrigins: true, checkInternals: true, policies }] },
}

/** In a ring of imports, some file runs before what it needs is there. What sums up others stands above them. */
const noRings = {
  files: ['server/**/*.ts'],
  plugins: { 'import-x': importX },
  settings: {
    'import-x/resolver': { typescript: true },
    'import-x/extensions': ['.ts'],
    'import-x/parsers': { '@typescript-eslint/parser': ['.ts'] },
  },
  rules: { 'import-x/no-cycle': 'error' },
}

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

const ofModule = ':matches(Program, ExportNamedDeclaration) > VariableDeclaration'

/** What a module itself remembers would outlast whoever is signed in. */
const memory = {
  files: ['src/{features,pages}/**/*.ts'],
  ignores: ['**/*.test.ts'],
  rules: {
    'no-restricted-syntax': ['error', ...[
      `${ofModule}[kind="let"]`,
      `${ofModule} > VariableDeclarator > NewExpression[callee.name=/^(Map|Set)$/][arguments.length=0]`,
      `${ofModule} > VariableDeclarator > CallExpression[callee.name=/^(shallow)?(ref|reactive)$/i]`,
    ].map(selector => ({ selector, message: 'Keep it in a store (defineStore), which ends when somebody else signs in.' }))],
  },
}

export default ts.config(
  { ignores: ['dist*', 'android', 'ios', 'node_modules', 'test-results', 'playwright-report'] },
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
  arrows,
  noRings,
  popups,
  memory,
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
      'no-restricted-globals': ['error', {
        globals: phoneGlobals.map(name => ({ name, message: 'Only the kit touches the browser. Use one of its modules, or widen it.' })),
        checkGlobalObject: true,
      }],
    },
  },
)
