import { fileURLToPath } from 'node:url'
import { VantResolver } from '@vant/auto-import-resolver'
import vue from '@vitejs/plugin-vue'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { rpx } from './build/rpx.ts'
import { warnOfPlainAddresses } from './build/warnOfPlainAddresses.ts'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig({
  plugins: [
    vue(),
    components({ dirs: [], resolvers: [VantResolver()], dts: 'components.d.ts' }),
    warnOfPlainAddresses(),
  ],
  resolve: { alias: { '@': here('./src') } },
  css: { postcss: { plugins: [rpx()] } },
  build: { target: 'es2022', chunkSizeWarningLimit: 1500 },
  test: {
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['{src,sandbox,build}/**/*.test.ts'],
          environment: 'happy-dom',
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
          testTimeout: 120_000,
          hookTimeout: 60_000,
        },
      },
    ],
  },
})
