import { existsSync, mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { missingPackages } from '#tests/otherBrowsers/needed.ts'
import { install, prepareBrowser } from './prepareBrowser.ts'
import { runTool } from './runTool.ts'

interface TestReport {
  numPassedTests: number
  numFailedTests: number
  testResults: { name: string; status: string; assertionResults: { title: string; status: string }[] }[]
}

const root = join(import.meta.dirname, '..')
const reportFile = join(root, 'build/tests.json')

function passes(title: string, ...command: string[]): boolean {
  console.log(`\n${title}`)
  return runTool(...command)
}

function runTests(): { passed: number; failed: number } {
  mkdirSync(join(root, 'build'), { recursive: true })
  rmSync(reportFile, { force: true })
  const good = passes(
    'Tests',
    'vitest',
    'run',
    '--reporter=default',
    '--reporter=json',
    `--outputFile.json=${reportFile}`,
  )
  if (!existsSync(reportFile)) return { passed: 0, failed: 1 }
  const report: TestReport = JSON.parse(readFileSync(reportFile, 'utf8'))
  // a file that could not even be loaded has no tests to count
  const broken = report.testResults.filter((file) => file.status === 'failed' && file.assertionResults.length === 0)
  const failed = report.numFailedTests + broken.length
  // a law that asks for what a kind does not have is none for it
  const results = report.testResults.flatMap(({ name, assertionResults }) =>
    name.endsWith('laws.test.ts') ? [] : assertionResults,
  )
  for (const { title, status } of results) if (/skipped|pending/.test(status)) console.log(`Not run here: ${title}`)
  return { passed: report.numPassedTests, failed: good ? failed : Math.max(failed, 1) }
}

prepareBrowser()
// npm test -- core/sales -t 'part of a name'
const chosen = process.argv.slice(2)
if (chosen.length > 0) process.exit(passes('Tests', 'vitest', 'run', ...chosen) ? 0 : 1)

const missing = missingPackages('WebKit', 'Firefox')
if (missing.length > 0) install('WebKit and Firefox', ...missing)
const checks = [passes('Types', 'tsc', '--noEmit'), passes('Format', 'biome', 'check', '.')]
const tests = runTests()
const failed = tests.failed + checks.filter((good) => !good).length
console.log(`\n${tests.passed} passed, ${failed} failed`)
process.exitCode = failed === 0 ? 0 : 1
