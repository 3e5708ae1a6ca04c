import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { findBrowser } from './app/findBrowser.ts'

const notTests = ['**/node_modules/**', 'build/**']

/** Tests that need no browser run in `node`; those named `*.page.test.tsx` run in a real Chromium. */
export default defineConfig({
  test: {
    projects: [
      {
        test: {
          name: 'node',
          include: ['**/*.test.ts'],
          exclude: [...notTests, '**/*.page.test.*'],
          testTimeout: 60_000,
          hookTimeout: 60_000,
        },
      },
      {
        publicDir: 'web/public',
        // what only workers load is not found beforehand, and finding it reloads the tests
        optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'], include: ['jspdf'] },
        test: {
          name: 'page',
          include: ['**/*.page.test.{ts,tsx}'],
          exclude: notTests,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              launchOptions: { executablePath: findBrowser() },
            }),
            instances: [{ browser: 'chromium', viewport: { width: 1366, height: 800 } }],
          },
        },
      },
    ],
  },
})
