import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'

/** Builds the page that the tests of the whole program open. It is their own: nobody changes it while they run. */
export default async function buildPage(): Promise<() => Promise<void>> {
  const folder = await mkdtemp(join(tmpdir(), 'tallivo-page-'))
  await build({
    root: join(import.meta.dirname, '../web'),
    configFile: join(import.meta.dirname, '../vite.config.ts'),
    logLevel: 'warn',
    build: { outDir: folder },
  })
  process.env.TALLIVO_PAGE = folder
  return () => rm(folder, { recursive: true, force: true })
}
