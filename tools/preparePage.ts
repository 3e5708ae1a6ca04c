import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { runTool } from './runTool.ts'

const root = join(import.meta.dirname, '..')
const start = join(root, 'build/web/index.html')
const builtFrom = join(root, 'build/sources.txt')

const sources = [
  'core',
  'kit',
  'documents',
  'lan',
  'shell',
  'generalStore',
  'editions',
  'web',
  'vite.config.ts',
  'package-lock.json',
]

const nameAndTime = (path: string): string[] => {
  const found = statSync(path, { throwIfNoEntry: false })
  if (found?.isDirectory()) return readdirSync(path).flatMap((name) => nameAndTime(join(path, name)))
  return found ? [`${path} ${found.size} ${found.mtimeMs}`] : []
}

/**
 * Another text as soon as a source file is changed, added or gone. The files of an update can be older than the last build,
 * so which is newer tells nothing.
 */
const sourcesNow = () =>
  createHash('sha256')
    .update(sources.flatMap((source) => nameAndTime(join(root, source))).join('\n'))
    .digest('hex')

/** Builds the page where its sources are not those of the last build. Answers whether there is a good one now. */
export function preparePage(): boolean {
  const now = sourcesNow()
  if (existsSync(start) && existsSync(builtFrom) && readFileSync(builtFrom, 'utf8') === now) return true
  console.log('Building the page …')
  if (!runTool('vite', 'build', '--logLevel', 'error')) return false
  writeFileSync(builtFrom, now)
  return true
}

/** The page for a shop, which must open: after an update that is not whole yet, it is the one from before. */
export function preparePageOfShop(): boolean {
  if (preparePage()) return true
  if (!existsSync(start)) return false
  console.error('The new version is not ready. The one from before opens.')
  return true
}
