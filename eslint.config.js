import js from '@eslint/js'
import prettier from 'eslint-config-prettier/flat'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import ts from 'typescript-eslint'
import { importsRunDown } from './build/importsRunDown.js'

/**
 * Layers of `src` from top to bottom. A folder may import only from lower layers. Folders in
 * brackets share a layer, so they can't import each other.
 */
const layers = [
  'pages',
  'app',
  'components',
  // Room types. Those in the first line use parts of those in the second.
  ['room/autoStoryteller', 'room/party'],
  ['room/cards', 'room/storyteller', 'room/teamVote'],
  // Everything in `room` that isn't listed here: panels and other parts that room types share.
  'room',
  'room/entry',
  'room/session',
  'room/voice',
  'payment',
  'chat',
  'account',
  'controls',
  'utils',
  'api',
  'server',
  'store',
  'config',
  ['kit', 'records'],
]
/** Exceptions: the beginning of the importing path, and of the imported one. */
const exceptions = [
  // These stores send requests.
  ['store/modules/common.ts', 'api'],
  ['store/modules/download', 'api'],
]

/** This script also runs in old browsers, which only know ES5. */
const oldest = 'public/start.js'

export default ts.config(
  { ignores: ['dist', 'android', 'ios'] },
  js.configs.recommended,
  { files: [oldest], languageOptions: { ecmaVersion: 5, sourceType: 'script' } },
  { ignores: [oldest], extends: [ts.configs.recommended, vue.configs['flat/recommended']] },
  {
    languageOptions: { globals: { ...globals.browser, ...globals.node } },
    rules: {
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      'no-restricted-syntax': [
        'error',
        {
          selector:
            'CallExpression[callee.name=/^use(Busy|Paying)$/] AwaitExpression > CallExpression[callee.name=/^(navigateTo|navigateBack|redirectTo|reLaunch|switchTab)$/]',
          message: 'Return a function that navigates: it runs only while the page is on top.',
        },
      ],
    },
  },
  { files: ['**/*.vue'], languageOptions: { parserOptions: { parser: ts.parser } } },
  {
    files: ['src/**'],
    // These tests may try shared code with real room types.
    ignores: ['src/room/**/*.test.ts'],
    plugins: { layers: { rules: { 'run-down': importsRunDown(layers, exceptions) } } },
    rules: { 'layers/run-down': 'error' },
  },
  prettier,
)
