import js from '@eslint/js'
import prettier from 'eslint-config-prettier/flat'
import vue from 'eslint-plugin-vue'
import globals from 'globals'
import ts from 'typescript-eslint'

export default ts.config(
  { ignores: ['dist', 'android', 'ios'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/recommended'],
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
  ...[
    ['src/kit/*', '^(@/|\\.\\./(?!\\.\\./package\\.json$))', 'The phone layer knows no app.'],
    ['src/kit/*/*', '^(@/|\\.\\./\\.\\./)', 'The phone layer knows no app.'],
    ['src/pages/*/*/*', '^(@/pages/|\\.\\./)', 'A page imports no other page.'],
    ['src/pages/*/*/*/**', '^(@/pages/|\\.\\./\\.\\./)', 'A page imports no other page.'],
  ].map(([files, regex, message]) => ({
    files: [files],
    rules: { 'no-restricted-imports': ['error', { patterns: [{ regex, message }] }] },
  })),
  prettier,
)
