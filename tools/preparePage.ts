import { createHash } from 'node:crypto'
import { cpSync, existsSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { runTool } from './runTool.ts'

const root = join(import.meta.dirname, '..')
const page = join(root, 'build/web')
const start = join(page, 'index.html')
const builtFrom = join(root, 'build/sources.txt')

const sources = ['core', 'kit', 'documents', 'lan', 'shell', 'editions', 'web', 'vite.config.ts', 'package-lock.json']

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

/** Windows removes no folder in which a file is open. */
function remove(folder: string): void {
  try {
    rmSync(folder, { recursive: true, force: true, maxRetries: 5 })
  } catch (error) {
    console.error(error)
  }
}

/**
 * Builds the page beside the one that is there, of which a full disk would leave half. A second start that is at it as well
 * has a folder of its own.
 */
function buildPage(): boolean {
  const fresh = `${page}-${process.pid}`
  try {
    if (!runTool('vite', 'build', '--logLevel', 'error', '--outDir', fresh)) return false
    remove(page)
    try {
      renameSync(fresh, page)
    } catch {
      cpSync(fresh, page, { recursive: true })
    }
    return true
  } catch (error) {
    // the old page is an administrator's
    console.error(error)
    return false
  } finally {
    remove(fresh)
  }
}

/** Builds the page where its sources are not those of the last build. Answers whether there is a good one now. */
export function preparePage(): boolean {
  const now = sourcesNow()
  if (existsSync(start) && existsSync(builtFrom) && readFileSync(builtFrom, 'utf8') === now) return true
  console.log('Building the page …')
  if (!buildPage()) return false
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
