import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { browserOfShop, rememberBrowser } from './findBrowser.ts'

let folder = ''
let env: NodeJS.ProcessEnv = {}

/** As a package does it: the program in a folder of its own, and a link to it where programs are looked for. */
function install(name: string): string {
  const [program, link] = [join(folder, 'opt', name, 'program'), join(folder, 'bin', name)]
  for (const file of [program, link]) mkdirSync(dirname(file), { recursive: true })
  writeFileSync(program, '')
  symlinkSync(program, link)
  return link
}

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tallivo-browser-'))
  env = { PATH: join(folder, 'bin') }
  onTestFinished(() => rmSync(folder, { recursive: true }))
})

test('a browser that is installed later does not take over the shop of the first', () => {
  const edge = install('microsoft-edge')
  rememberBrowser(folder, edge, env)
  const chrome = install('google-chrome')
  rememberBrowser(folder, chrome, env)
  expect(browserOfShop(folder, env)).toBe(edge)
  expect(browserOfShop(folder, { ...env, TALLIVO_BROWSER: chrome })).toBe(chrome)
  rmSync(edge)
  expect(browserOfShop(folder, env)).toBe(chrome)
  // from now on the shop is with the other one
  rememberBrowser(folder, chrome, env)
  install('microsoft-edge')
  expect(browserOfShop(folder, env)).toBe(chrome)
})

test('nor does it take over a shop that an earlier version of the program began', () => {
  const edge = install('microsoft-edge')
  const path = join(folder, 'opt/microsoft-edge/156.0/resources/pdf')
  mkdirSync(join(folder, 'window/Default'), { recursive: true })
  writeFileSync(
    join(folder, 'window/Default/Preferences'),
    JSON.stringify({ extensions: { settings: { viewer: { path } } } }),
  )
  install('google-chrome')
  expect(browserOfShop(folder, env)).toBe(edge)
})
