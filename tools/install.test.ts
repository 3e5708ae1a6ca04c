/*
 * Runs installPackages twice in a temporary root, with a small script in place of npm. A file
 * named `full` in that root tells the script to cut the package. The first run has to leave the
 * old package as it was, the second has to put the new one in its place and clear away the working
 * folder.
 */
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
// @ts-expect-error plain JavaScript, which an older Node reads, too
import { installPackages, packagesAreThere } from './installPackages.mjs'

/** Stands for npm on a disk that is full for a moment: it warns of the file that it could not write, and reports success. */
const npm = `
  import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
  const isFull = existsSync('../../full')
  mkdirSync('node_modules/till', { recursive: true })
  writeFileSync('node_modules/till/package.json', isFull ? '' : '{}')
  writeFileSync('node_modules/.package-lock.json', readFileSync('package-lock.json'))
  if (isFull) console.error('npm warn tar TAR_ENTRY_ERROR ENOSPC: no space left on device, write')
`

test('packages that were cut by a full disk never take the place of working ones, and the next start fetches them whole', async () => {
  const root = mkdtempSync(join(tmpdir(), 'tallivo-install-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  vi.spyOn(console, 'error').mockReturnValue()
  // npmScript looks here first, and takes the file because it ends in .js and exists.
  vi.stubEnv('npm_execpath', join(root, 'npm.js'))
  onTestFinished(() => void vi.unstubAllEnvs())
  const write = (file: string, text: string) => writeFileSync(join(root, file), text)
  const lock = (version: string) => JSON.stringify({ packages: { '': {}, 'node_modules/till': { version } } })
  write('npm.js', npm)
  write('package.json', '{ "type": "module" }')
  write('.npmrc', '')
  write('package-lock.json', lock('2'))
  mkdirSync(join(root, 'node_modules/till'), { recursive: true })
  write('node_modules/.package-lock.json', lock('1'))
  write('node_modules/till/package.json', '{ "version": "1" }')

  write('full', '')
  // The script exits with 0 and leaves a complete list, so neither would give the cut away: only
  // the line with TAR_ENTRY_ERROR does.
  expect(await installPackages(root)).toBe(false)
  expect(readFileSync(join(root, 'node_modules/till/package.json'), 'utf8')).toBe('{ "version": "1" }')

  rmSync(join(root, 'full'))
  // The real disk is asked for its 1100 MB here, too: with less, this answers false.
  expect(await installPackages(root)).toBe(true)
  expect(packagesAreThere(root)).toBe(true)
  expect(existsSync(join(root, 'build/packages'))).toBe(false)
})
