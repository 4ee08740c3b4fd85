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
  // These are found only while pages load; made ready at the start, they reload no page.
  optimizeDeps: { include: ['fflate', 'vant/es', ...vantStyles] },
  build: {
    target: ['es2022', 'safari16.4'],
    // The voice SDK, which is loaded with the first channel.
    chunkSizeWarningLimit: 1600,
    rolldownOptions: {
      // These only pass on what others import: nothing else of their folders comes with it.
      treeshake: {
        moduleSideEffects: [{ test: /\/src\/(?:kit|store)\/index\.ts$/, sideEffects: false }],
      },
      output: {
        // The first screen comes in one file: dozens of small ones take a phone longer. The entry
        // stays apart, since it waits for pages that need what is in that file.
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
          // Newer versions of Node have a storage of their own, which would hide the pages'.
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
          // Browsers want the machine for themselves: after the unit tests, and few at a time.
          sequence: { groupOrder: 1 },
          maxWorkers: 2,
          testTimeout: 300_000,
          hookTimeout: 60_000,
          // As long as the flows' browser waits for what it looks for.
          expect: { poll: { timeout: 40_000 } },
        },
      },
    ],
  },
})
