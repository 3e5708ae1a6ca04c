import { availableParallelism } from 'node:os'
import { playwright } from '@vitest/browser-playwright'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import { findBrowser } from './app/findBrowser.ts'
import { printToPdf } from './tests/printToPdf.ts'

const notTests = ['**/node_modules/**', 'build/**']

/** What passes on a quiet machine also has to pass on a busy one. */
const patience = { testTimeout: 600_000, hookTimeout: 300_000, expect: { poll: { timeout: 90_000 } } }

/** The tests of the whole program take minutes. They begin first, and the short ones run between them. */
class ShortBetweenLong extends BaseSequencer {
  override async sort(files: TestSpecification[]): Promise<TestSpecification[]> {
    const isLongest = ({ moduleId }: TestSpecification) => moduleId.endsWith('everyKind/menus.test.ts')
    const sorted = (await super.sort(files)).sort((a, b) => Number(isLongest(b)) - Number(isLongest(a)))
    const [long = [], short = []] = [true, false].map((isLong) =>
      sorted.filter(({ project }) => (project.name === 'program') === isLong),
    )
    if (long.length === 0) return short
    const gap = Math.ceil(short.length / long.length)
    return long.flatMap((file, at) => [file, ...short.slice(at * gap, (at + 1) * gap)])
  }
}

/**
 * Tests that need no browser run in `node`, those named `*.page.test.tsx` in a real Chromium. Those in the folder `tests`
 * are about the whole `program` and have its page built for them, but for those of the last release's databases.
 */
export default defineConfig({
  test: {
    // a test in a browser keeps more than one core busy
    maxWorkers: Math.ceil(availableParallelism() * 0.6),
    maxConcurrency: 2,
    // it is read here, not from the project that has the browser
    browser: { connectTimeout: 300_000 },
    sequence: { sequencer: ShortBetweenLong },
    projects: [
      {
        test: {
          ...patience,
          name: 'node',
          include: ['**/*.test.ts'],
          exclude: [...notTests, '**/*.page.test.*', 'tests/*.test.ts', 'tests/!(lastRelease|laws)/**'],
        },
      },
      {
        test: {
          ...patience,
          name: 'program',
          include: ['tests/**/*.test.ts'],
          exclude: [...notTests, 'tests/lastRelease/**', 'tests/laws/**'],
          globalSetup: 'tests/buildPage.ts',
        },
      },
      {
        publicDir: 'web/public',
        // what only workers load is not found beforehand, and finding it reloads the tests
        optimizeDeps: { exclude: ['@sqlite.org/sqlite-wasm'], include: ['jspdf', 'pdfjs-dist/legacy/build/pdf.mjs'] },
        test: {
          ...patience,
          name: 'page',
          include: ['**/*.page.test.{ts,tsx}'],
          exclude: notTests,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            commands: { printToPdf },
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
