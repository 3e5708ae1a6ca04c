/*
 * Starts tools/run.mjs as a process of its own in a small shop, and judges it by its output, its
 * exit status and the files it leaves. The shop is made anew before each test, and its package
 * `till` holds the scripts behind the commands `till` and `vite`. Where packages must be fetched,
 * either the registry does not answer, or a script named by npm_execpath plays npm and copies from
 * the folder `new`. The tests share one root, so they cannot run side by side.
 */
import { spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import {
  cpSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeEach, expect, test } from 'vitest'

const place = mkdtempSync(join(tmpdir(), 'tallivo-run-'))
/**
 * The space, the & and the letters beyond Latin would break a path that went through a shell
 * unquoted.
 */
const root = join(place, 'Meri dukaan & بیٹے')
const write = (file: string, text: string) => {
  mkdirSync(join(root, file, '..'), { recursive: true })
  writeFileSync(join(root, file), text)
}
/**
 * scriptOf finds both commands in the `bin` of `till`. `other-machine` has no folder, yet does not
 * count as missing, because it is optional and made for another system.
 */
const packages = (version: string) => ({
  '': { name: 'shop', dependencies: { till: version } },
  'node_modules/till': { version, bin: { till: 'till.js', vite: 'build.js' } },
  'node_modules/other-machine': { version, optional: true, os: ['sunos'] },
})
const lock = (version: string, more = {}) =>
  JSON.stringify({ name: 'shop', lockfileVersion: 3, packages: { ...packages(version), ...more } })

beforeEach(() => {
  rmSync(root, { recursive: true, force: true })
  // run.mjs takes the parent of its own folder as the root, so the copy works on this shop and not
  // on the project. It has to come before the next line, whose start.ts it would overwrite.
  cpSync(import.meta.dirname, join(root, 'tools'), { recursive: true })
  write('tools/start.ts', 'console.log(JSON.stringify(process.argv.slice(2)))')
  write('package.json', JSON.stringify({ name: 'shop', dependencies: { till: '2.0.0' } }))
  write('.npmrc', '')
  write('package-lock.json', lock('2.0.0'))
  write('node_modules/.package-lock.json', lock('2.0.0'))
  write('node_modules/till/till.js', 'console.log("till", ...process.argv.slice(2))')
  // buildPage passes the folder to fill as its last argument.
  write('node_modules/till/build.js', 'require("fs").cpSync("web", process.argv.at(-1), { recursive: true })')
  write('web/index.html', 'first')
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
  // Version 1.0.0 is there and 2.0.0 is wanted, so run.mjs tries to fetch. It goes on after the
  // failure only because start.ts counts as a program and node_modules exists.
  write('node_modules/.package-lock.json', lock('1.0.0'))
  const start = run('node', 'tools/start.ts', 'sell')
  expect(start.stderr).toContain('Please check the internet connection')
  expect(start.stdout).toContain('["sell"]')
  expect(readFileSync(join(root, 'node_modules/till/till.js'), 'utf8')).toContain('till')
  // a test or a build with the wrong packages would prove nothing
  expect(run('till').status).toBe(1)
  // nothing can be written there, as in a folder of the administrator's
  rmSync(join(root, 'build'), { recursive: true })
  write('build', '')
  expect(run('node', 'tools/start.ts', 'sell').stdout).toContain('["sell"]')
})

test('the page is built again after an update whose files are older than the last build, and not without one', () => {
  write(
    'tools/start.ts',
    `import { preparePageOfShop } from './preparePage.ts'\nconsole.log('opens', preparePageOfShop())`,
  )
  const start = () => run('node', 'tools/start.ts').stdout
  const page = () => readFileSync(join(root, 'build/web/index.html'), 'utf8')
  expect(start()).toBe('Building the page …\nopens true\n')
  expect(start()).toBe('opens true\n')
  write('web/index.html', 'second')
  utimesSync(join(root, 'web/index.html'), 0, 0)
  expect(start()).toContain('Building')
  expect(page()).toBe('second')

  // nor does a full disk leave half a page in its place
  write('web/index.html', 'third')
  const build = readFileSync(join(root, 'node_modules/till/build.js'), 'utf8')
  // The copy is whole before the exit with 1, but buildPage goes by the status: it removes its
  // fresh folder and keeps the page. sources.txt still belongs to `second`, so the next start
  // builds again.
  write('node_modules/till/build.js', `${build}; process.exit(1)`)
  expect(start()).toContain('opens true')
  expect([page(), readdirSync(join(root, 'build'))]).toEqual(['second', ['sources.txt', 'web']])

  // an update that cannot be fetched leaves the shop its page, and tries the line once
  write('node_modules/.package-lock.json', lock('1.0.0'))
  // `third` is still to be built, so start.ts calls run.mjs once more for `vite`. That one
  // inherits TALLIVO_OLD_PACKAGES and ends with 1 without fetching.
  const offline = start()
  expect(offline).toContain('opens true')
  expect(offline.match(/Fetching/g)).toHaveLength(1)
  expect(page()).toBe('second')
})

const words = [join(root, 'tools/run.mjs'), 'node', 'tools/start.ts']
const fetched = 'node_modules/till/till.js'
/** Fetches what lies in `new`, and then does the rest. */
const npm = (rest: string) => {
  // npm runs in build/packages, two folders below the root.
  write('npm.js', `require('fs').cpSync('../../new', 'node_modules', { recursive: true }); ${rest}`)
  return { ...process.env, npm_execpath: join(root, 'npm.js') }
}

test('who starts the program once more while its packages are fetched does not spoil them', async () => {
  rmSync(join(root, 'node_modules'), { recursive: true })
  write('new/till/till.js', 'console.log("new")')
  write('new/.package-lock.json', lock('2.0.0'))
  const untilTold = `const wait = setInterval(() => require('fs').existsSync('../../go') && clearInterval(wait), 50)`
  const first = spawn(process.execPath, words, { env: npm(untilTold) })
  const ended = once(first, 'exit')
  await expect.poll(() => existsSync(join(root, 'build/packages', fetched))).toBe(true)
  const second = run('node', 'tools/start.ts')
  // Within ten seconds the first start has renewed its note, so the second gives up; with no
  // node_modules to fall back on, it ends with 1.
  expect([second.stderr, second.status]).toEqual([expect.stringContaining('Please wait'), 1])
  write('go', '')
  expect(await ended).toEqual([0, null])
  expect(run('till').stdout).toBe('new\n')
})

test('an update that is killed while it is fetched leaves the shop with what it has, until the next one is whole', async () => {
  write('node_modules/.package-lock.json', lock('1.0.0'))
  write('new/till/till.js', 'console.log("new")')
  // `detached` gives it a process group, so the negative number below ends run.mjs and its npm
  // together. No `finally` runs then: the note and the half-done folder stay behind.
  const killed = spawn(process.execPath, words, { env: npm('setInterval(() => {}, 1000)'), detached: true })
  await expect.poll(() => existsSync(join(root, 'build/packages', fetched))).toBe(true)
  process.kill(-killed.pid!, 'SIGKILL')
  expect(readFileSync(join(root, fetched), 'utf8')).toContain('till')
  // The note that was left keeps its old time for ten seconds, so this start takes nobody to be
  // fetching and tries by itself.
  expect(run('node', 'tools/start.ts', 'sell').stdout).toContain('["sell"]')

  write('new/.package-lock.json', lock('2.0.0'))
  expect(spawnSync(process.execPath, words, { env: npm('') }).status).toBe(0)
  expect(run('till').stdout).toBe('new\n')
})

test('a shop that has the list of its packages but not all of them fetches them again', () => {
  write('new/till/till.js', 'console.log("new")')
  write('new/.package-lock.json', lock('2.0.0'))
  // The list still names till 2.0.0; only the folder names tell that it is gone.
  rmSync(join(root, 'node_modules/till'), { recursive: true })
  expect(spawnSync(process.execPath, words, { env: npm('') }).status).toBe(0)
  expect(run('till').stdout).toBe('new\n')
})

test('packages that npm left out for a bad line count as missing, and never take the place of whole ones', () => {
  const engine = { 'node_modules/engine': { version: '2.0.0', optional: true, os: [process.platform] } }
  write('package-lock.json', lock('2.0.0', engine))
  write('new/ci', lock('2.0.0'))
  const start = () => {
    const fetched = `'../../new/' + process.argv[2]`
    // Both folders are made, so the list alone decides whether `engine` is missing. None holds a
    // till.js: finding one in node_modules later proves that the old packages stayed.
    const packages = `for (const name of ['till', 'engine']) fs.mkdirSync('node_modules/' + name, { recursive: true })`
    write('npm.js', `const fs = require('fs'); ${packages}; fs.cpSync(${fetched}, 'node_modules/.package-lock.json')`)
    const env = { ...process.env, npm_execpath: join(root, 'npm.js') }
    return spawnSync(process.execPath, [join(root, 'tools/run.mjs'), 'node', 'tools/start.ts'], { env }).stdout
  }
  write('new/install', lock('2.0.0'))
  expect(String(start())).toContain('Fetching')
  expect(existsSync(join(root, 'node_modules/till/till.js'))).toBe(true)
  write('new/install', lock('2.0.0', engine))
  expect(String(start())).toContain('Fetching')
  expect(String(start())).toBe('[]\n')
})

test('the packages of a start that was cut short while they changed places are put back', () => {
  write('build/packages/old/till/till.js', 'old')
  rmSync(join(root, 'node_modules'), { recursive: true })
  // putBack renames `old` before the working folder is removed, which would delete it. The fetch
  // then fails offline, and the shop starts with what was put back.
  expect(run('node', 'tools/start.ts').status).toBe(0)
  expect(existsSync(join(root, 'node_modules/till/till.js'))).toBe(true)
})
