import { existsSync, readdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import { runTool } from './runTool.ts'

const root = join(import.meta.dirname, '..')
const start = join(root, 'build/web/index.html')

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

/** The folders count as well: their time tells of files that were taken away. */
function lastChange(path: string): number {
  const found = statSync(path)
  if (!found.isDirectory()) return found.mtimeMs
  return Math.max(found.mtimeMs, ...readdirSync(path).map((name) => lastChange(join(path, name))))
}

function isFresh(): boolean {
  if (!existsSync(start)) return false
  const { mtimeMs } = statSync(start)
  return sources.map((source) => join(root, source)).every((path) => !existsSync(path) || lastChange(path) <= mtimeMs)
}

/** Builds the page where its sources are newer than the last build. Answers whether there is a good one now. */
export function preparePage(): boolean {
  if (isFresh()) return true
  console.log('Building the page …')
  return runTool('vite', 'build', '--logLevel', 'warn')
}

/** The page for a shop, which must open: after an update that is not whole yet, it is the one from before. */
export function preparePageOfShop(): boolean {
  if (preparePage()) return true
  if (!existsSync(start)) return false
  console.error('The new version is not ready. The one from before opens.')
  return true
}
