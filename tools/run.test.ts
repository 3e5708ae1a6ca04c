import { spawnSync } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, test } from 'vitest'

const place = mkdtempSync(join(tmpdir(), 'tallivo-run-'))
const root = join(place, 'Meri dukaan & بیٹے')
const write = (file: string, text: string) => {
  mkdirSync(join(root, file, '..'), { recursive: true })
  writeFileSync(join(root, file), text)
}
const lock = (version: string) =>
  JSON.stringify({
    name: 'shop',
    lockfileVersion: 3,
    packages: {
      '': { name: 'shop', dependencies: { till: version } },
      'node_modules/till': { version, bin: { till: 'till.js' } },
    },
  })

beforeEach(() => {
  rmSync(root, { recursive: true, force: true })
  cpSync(import.meta.dirname, join(root, 'tools'), { recursive: true })
  write('tools/start.ts', 'console.log(JSON.stringify(process.argv.slice(2)))')
  write('package.json', JSON.stringify({ name: 'shop', dependencies: { till: '2.0.0' } }))
  write('.npmrc', '')
  write('package-lock.json', lock('2.0.0'))
  write('node_modules/.package-lock.json', lock('2.0.0'))
  write('node_modules/till/till.js', 'console.log("till", ...process.argv.slice(2))')
})
afterAll(() => rmSync(place, { recursive: true }))

/** No registry answers. */
const offline = { ...process.env, npm_config_registry: 'http://127.0.0.1:9/', npm_config_fetch_retries: '0' }
const run = (...words: string[]) =>
  spawnSync(process.execPath, [join(root, 'tools/run.mjs'), ...words], { env: offline, encoding: 'utf8' })

test('a password with a space, and what a shell would run, reach the program as they were typed', () => {
  const words = ['reset-password', 'a@b.pk', 'Rehmat786 khan', '"&" touch $HOME', '%PATH%']
  expect(JSON.parse(run('node', 'tools/start.ts', ...words).stdout)).toEqual(words)
  expect(run('till', 'a b').stdout).toBe('till a b\n')
})

test('an update that cannot be fetched leaves the shop with what it has', () => {
  write('node_modules/.package-lock.json', lock('1.0.0'))
  const start = run('node', 'tools/start.ts', 'sell')
  expect(start.stderr).toContain('Please check the internet connection')
  expect(start.stdout).toContain('["sell"]')
  expect(readFileSync(join(root, 'node_modules/till/till.js'), 'utf8')).toContain('till')
  // a test or a build with the wrong packages would prove nothing
  expect(run('till').status).toBe(1)
})

test('a shop whose update cannot be fetched opens the page that it has, and tries the line once', () => {
  write('node_modules/.package-lock.json', lock('1.0.0'))
  write('build/web/index.html', 'the page of before')
  write('web/news.ts', '')
  utimesSync(join(root, 'build/web/index.html'), 0, 0)
  write(
    'tools/start.ts',
    `import { preparePageOfShop } from './preparePage.ts'\nconsole.log('opens', preparePageOfShop())`,
  )
  const start = run('node', 'tools/start.ts')
  expect(start.stdout).toContain('opens true')
  expect(start.stdout.match(/Fetching/g)).toHaveLength(1)
})

test('the packages of a start that was cut short while they changed places are put back', () => {
  write('build/packages/old/till/till.js', 'old')
  rmSync(join(root, 'node_modules'), { recursive: true })
  expect(run('node', 'tools/start.ts').status).toBe(0)
  expect(existsSync(join(root, 'node_modules/till/till.js'))).toBe(true)
})
