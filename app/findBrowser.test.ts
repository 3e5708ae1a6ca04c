import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { browserOfShop, rememberBrowser } from './findBrowser.ts'

test('a browser that is installed later does not take over the shop of the first', () => {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-browser-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const install = (name: string) => {
    mkdirSync(join(folder, 'bin'), { recursive: true })
    writeFileSync(join(folder, 'bin', name), '')
    return join(folder, 'bin', name)
  }
  const env = { PATH: join(folder, 'bin') }
  const edge = install('microsoft-edge')
  rememberBrowser(folder, edge)
  const chrome = install('google-chrome')
  rememberBrowser(folder, chrome)
  expect(browserOfShop(folder, env)).toBe(edge)
  expect(browserOfShop(folder, { ...env, TALLIVO_BROWSER: chrome })).toBe(chrome)
  rmSync(edge)
  expect(browserOfShop(folder, env)).toBe(chrome)
})
