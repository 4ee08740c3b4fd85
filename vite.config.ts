import { existsSync, readdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { checkSettings, defineLocalFlag } from './build/checkSettings.ts'
import { extractIconFont } from './build/extractIconFont.ts'
import { rpx } from './build/rpx.ts'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

const vantStyles = readdirSync('node_modules/vant/es')
  .map((part) => `vant/es/${part}/style/index`)
  .filter((style) => existsSync(`node_modules/${style}.mjs`))

export default defineConfig({
  plugins: [
    vue(),
    components({ dirs: [], resolvers: [VantResolver()], dts: false }),
    defineLocalFlag(),
    checkSettings(),
  ],
  resolve: { alias: { '@': here('./src') } },
  css: { postcss: { plugins: [extractIconFont(), rpx()] } },
  // Prepare these early: Vite would find them only while a page loads, and then reload the page.
  optimizeDeps: { include: ['fflate', 'vant/es', ...vantStyles] },
  build: {
    target: ['es2022', 'safari16.4'],
    // The SDK for voice channels is that large. It is loaded with the first voice channel.
    chunkSizeWarningLimit: 1600,
    rolldownOptions: {
      // These files only re-export others: an import must not include their whole folders.
      treeshake: {
        moduleSideEffects: [{ test: /\/src\/(?:kit|store)\/index\.ts$/, sideEffects: false }],
      },
      output: {
        // Put the first page's code into one file: phones load many small files slowly. The entry
        // stays separate, because it waits for pages that need code from this file.
        codeSplitting: {
          groups: [
            { name: 'start', tags: ['$initial'], test: (id) => !/(?:main\.ts|\.html)$/.test(id) },
          ],
        },
      },
    },
  },
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{src,sandbox,build,tests}/**/*.test.ts'],
          environment: 'happy-dom',
          setupFiles: 'tests/unitSetup.ts',
          // Newer versions of Node have their own `localStorage`, which would replace the page's.
          execArgv: 'localStorage' in globalThis ? ['--no-experimental-webstorage'] : [],
          env: { SERVES_LOCALLY: 'true' },
          testTimeout: 30_000,
          sequence: { groupOrder: 0 },
          alias: [
            { find: /^vant\/es\/.*\/style\/index$/, replacement: here('./build/noStyles.ts') },
          ],
        },
      },
      {
        extends: true,
        test: {
          name: 'flows',
          include: ['tests/**/*.flow.ts'],
          globalSetup: 'tests/setup.ts',
          // Browser tests need a fast machine: run them after the unit tests, two at a time.
          sequence: { groupOrder: 1 },
          maxWorkers: 2,
          testTimeout: 300_000,
          hookTimeout: 60_000,
          // The same time as the browser of these tests has to find an element.
          expect: { poll: { timeout: 40_000 } },
        },
      },
    ],
  },
})
