import { mkdirSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { beforeEach, expect, onTestFinished, test } from 'vitest'
import { browsersOfShop, rememberBrowser } from './findBrowser.ts'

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

/** without those of this computer */
const found = () => browsersOfShop(folder, env).filter((browser) => browser.startsWith(folder))

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tallivo-browser-'))
  env = { PATH: join(folder, 'bin') }
  onTestFinished(() => rmSync(folder, { recursive: true }))
})

test('a browser that is installed later does not take over the shop of the first', () => {
  const edge = install('microsoft-edge')
  rememberBrowser(folder, edge, env)
  const chrome = install('google-chrome')
  const onlyChrome = { ...env, TALLIVO_BROWSER: chrome }
  rememberBrowser(folder, chrome, onlyChrome)
  expect(found()).toEqual([edge, chrome])
  expect(browsersOfShop(folder, onlyChrome)).toEqual([chrome])
  rmSync(edge)
  expect(found()).toEqual([chrome])
  // from now on the shop is with the other one
  rememberBrowser(folder, chrome, env)
  install('microsoft-edge')
  expect(found()).toEqual([chrome, edge])
})
