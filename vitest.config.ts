import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import { findBrowser } from './app/findBrowser.ts'

const notTests = ['**/node_modules/**', 'build/**']

/** What passes on a quiet machine also has to pass on a busy one. */
const patience = { testTimeout: 600_000, hookTimeout: 300_000, expect: { poll: { timeout: 90_000 } } }

/** What takes longest begins first, so that no core is idle at the end. */
class LongestFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const place = ({ moduleId, project }: TestSpecification) =>
      moduleId.endsWith('everyKind/menus.test.ts') ? 0 : project.name === 'program' ? 1 : 2
    return (await super.sort(files)).sort((a, b) => place(a) - place(b))
  }
}

/**
 * Tests that need no browser run in `node`, those named `*.page.test.tsx` in a real Chromium. Those in the folder `tests`
 * are about the whole `program` and have its page built for them.
 */
export default defineConfig({
  test: {
    maxConcurrency: 3,
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        test: {
          ...patience,
          name: 'node',
          include: ['**/*.test.ts'],
          exclude: [...notTests, '**/*.page.test.*', 'tests/**'],
        },
      },
      {
        test: { ...patience, name: 'program', include: ['tests/**/*.test.ts'], globalSetup: 'tests/buildPage.ts' },
      },
      {
        publicDir: 'web/public',
        // what only workers load is not found beforehand, and finding it reloads the tests
        optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'], include: ['jspdf'] },
        test: {
          ...patience,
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
