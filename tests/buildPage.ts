import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { build, type Plugin } from 'vite'

const root = join(import.meta.dirname, '..')

/** Writes `modules.json`: for each script of the page, the source files in it. */
const listModules: Plugin = {
  name: 'list-modules',
  generateBundle(_, bundle) {
    const scripts = Object.values(bundle).filter((file) => file.type === 'chunk')
    const sourceOf = (id: string) => relative(root, id).replaceAll('\\', '/')
    const modules = Object.fromEntries(scripts.map(({ fileName, moduleIds }) => [fileName, moduleIds.map(sourceOf)]))
    this.emitFile({ type: 'asset', fileName: 'modules.json', source: JSON.stringify(modules) })
  },
}

/** Builds the page that the tests of the whole program open. It is their own: nobody changes it while they run. */
export default async function buildPage(): Promise<() => Promise<void>> {
  const folder = await mkdtemp(join(tmpdir(), 'tallivo-page-'))
  // Under Vitest the build would take React's development version, which is much slower and not what users get.
  const { NODE_ENV } = process.env
  process.env.NODE_ENV = 'production'
  await build({
    root: join(root, 'web'),
    configFile: join(root, 'vite.config.ts'),
    plugins: [listModules],
    logLevel: 'warn',
    build: { outDir: folder },
  })
  process.env.NODE_ENV = NODE_ENV
  process.env.TALLIVO_PAGE = folder
  return () => rm(folder, { recursive: true, force: true })
}
