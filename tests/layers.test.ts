/*
 * Holds the source code to its structure by reading it as text, without running the program. The
 * files are read once into `sources`, `importsOf` finds the paths they import by a regular
 * expression, and the tests walk or compare these paths. Most rules gather the offending places
 * into a list and expect it to be empty, so a failure prints what has to change.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join, posix } from 'node:path'
import { expect, test } from 'vitest'
import { operationTable } from '#core/database/operations.ts'
import { allData } from '#web/data.ts'

const root = join(import.meta.dirname, '..')
const page = ['core', 'kit', 'documents', 'lan', 'shell', 'editions/shared']
/** the kinds in the main shell, which use the general store's screens */
const inMainShell = ['computer', 'mobile', 'wallet'].map((kind) => `editions/${kind}`)

/** What each layer may import from besides itself. `web`, `tools` and `tests` may use everything. */
const mayImport: Record<string, string[]> = {
  core: [],
  hub: ['core'],
  server: ['core', 'hub'],
  kit: ['core'],
  documents: ['core', 'kit'],
  lan: ['core', 'kit', 'documents'],
  shell: ['core', 'kit', 'documents', 'lan'],
  'editions/shared': page,
  'editions/generalStore': page,
  'editions/shopTemplate': page,
  ...Object.fromEntries(inMainShell.map((kind) => [kind, [...page, 'editions/generalStore']])),
  app: ['core', 'hub', 'server'],
}

/** Every other folder in `editions/` is a business kind with a shell of its own. No kind imports another. */
const kindMayImport = [...page, 'editions/shopTemplate']

/**
 * `editions/mobile/x.ts` belongs to `editions/mobile`, `core/shop/sync.ts` to `core`. In
 * `editions/` the second part counts, because each kind there is a layer of its own.
 */
const layerOf = (path: string) => path.split('/', path.startsWith('editions/') ? 2 : 1).join('/')

const codeIn = (folder: string): string[] =>
  readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.tsx?$/.test(name))
    .map((name) => `${folder}/${name.replaceAll('\\', '/')}`)

/**
 * The layers are cut to their top folder, so `editions` is read once and whole, including the
 * kinds that `mayImport` does not name.
 */
const files = [...new Set(Object.keys(mayImport).map((layer) => layer.split('/')[0])), 'web']
  .flatMap(codeIn)
  .filter((name) => !/\.test\.tsx?$/.test(name))

const sources = new Map(files.map((file) => [file, readFileSync(join(root, file), 'utf8')]))

/**
 * Takes only paths that start with `./`, `../` or `#`, so packages are left out. Type imports,
 * `import()` and `URL(` count too.
 */
const anyImport = /(?:\bfrom|\bimport|\bimport\(|\bURL\()\s*['"]((?:\.{1,2}\/|#)[^'"]+)['"]/g
/** Imports that are evaluated before the file itself: neither `import type` nor `import()`. */
const runTimeImport = /^(?:import|export) (?!type )(?:[\w\s{},*$]+ from )?'((?:\.{1,2}\/|#)[^']+)'/gm

/** The imported file from the root on; `#` stands for the root. */
const fileOf = (path: string, importer: string) =>
  path.startsWith('#') ? path.slice(1) : posix.join(importer, '..', path)

/**
 * Paths come back from the root on, in the form of the keys of `sources`: `./b.ts` in
 * `core/x/a.ts` gives `core/x/b.ts`. A file that is not in `sources` has no imports, which ends a
 * walk there.
 */
const importsOf = (file: string, pattern: RegExp): string[] =>
  [...(sources.get(file) ?? '').matchAll(pattern)].map(([, path]) => fileOf(path, file))

test('imports only point downwards', () => {
  const wrong = files.flatMap((file) => {
    const layer = layerOf(file)
    if (layer === 'web') return []
    // A layer without an entry in `mayImport` is taken for a business kind with its own shell.
    const allowed = [layer, ...(mayImport[layer] ?? kindMayImport)]
    return importsOf(file, anyImport)
      .filter((imported) => !allowed.includes(layerOf(imported)))
      .map((imported) => `${file} may not import ${imported}: ${layer} may use only ${allowed.join(', ')}`)
  })
  expect(wrong).toEqual([])
})

/** The folders of the tour operator, the lowest first. */
const floors = ['access', 'posting', 'papers', 'parties', 'travel', 'khata', 'accounts', 'security', 'demo', 'shell']

test('each floor of the tour operator imports only the floors below it', () => {
  const home = 'editions/tourOperator/'
  // the files beside the folders stand above them all, and a folder that is not in the list may import no other
  const floorOf = (path: string) =>
    path.includes('/', home.length) ? floors.indexOf(path.split('/')[2]) : floors.length
  // Only a higher floor is reported: `travel` (4) may not import `khata` (5), but files of one
  // floor may import each other. A folder outside the list has floor -1, a file beside the folders
  // 10.
  const upwards = files
    .filter((file) => file.startsWith(home))
    .flatMap((file) =>
      importsOf(file, anyImport)
        .filter((imported) => imported.startsWith(home) && floorOf(imported) > floorOf(file))
        .map((imported) => `${file} imports ${imported}`),
    )
  // one is right: it needs the type of all operations
  expect(upwards).toEqual([`${home}access/agency.ts imports ${home}data.ts`])
})

test('an import is relative within its folder, and starts with # at the root for any other', () => {
  const written = /\b(?:from|import|import\(|mock\()\s*'((?:\.{1,2}\/|#)[^']+)'/g
  const folders = [...new Set(files.map((file) => file.split('/')[0])), 'tests', 'tools']
  // The two sides of the comparison are equal in just the wrong cases: `#` within the same layer,
  // or a relative path into another one. The folders are read anew because test files, `tests` and
  // `tools` count here too.
  const wrong = folders
    .flatMap(codeIn)
    .flatMap((file) =>
      [...readFileSync(join(root, file), 'utf8').matchAll(written)]
        .filter(([, path]) => path.startsWith('#') === (layerOf(fileOf(path, file)) === layerOf(file)))
        .map(([, path]) => `${file} imports ${path}`),
    )
  expect(wrong).toEqual([])
})

test('run-time imports form no circle', () => {
  const circles: string[] = []
  const visited = new Set<string>()
  const visit = (file: string, path: string[]) => {
    // Checked before `visited`, because a file on the current path has been visited already and
    // its circle would go unrecorded. A file a that imports b, which imports a, gives `a → b → a`.
    if (path.includes(file)) circles.push([...path.slice(path.indexOf(file)), file].join(' → '))
    if (visited.has(file)) return
    visited.add(file)
    for (const imported of importsOf(file, runTimeImport)) visit(imported, [...path, file])
  }
  for (const file of files) visit(file, [])
  expect(circles).toEqual([])
})

const servesTests = /^kit\/gallery\/|\.d\.ts$|\/(test[A-Z]\w*|nodeFiles|localLink|showInFrame|sampleReceipts)\.tsx?$/

test('the program reaches every source file', () => {
  const reached = new Set<string>()
  const reach = (file: string) => {
    if (reached.has(file)) return
    // Noted before its imports are followed, so that files which import each other do not recurse
    // for ever.
    reached.add(file)
    for (const imported of importsOf(file, anyImport)) reach(imported)
  }
  for (const entry of ['app/main.ts', 'server/main.ts', 'web/start.ts', 'web/menu/guest.ts']) reach(entry)
  expect(files.filter((file) => !reached.has(file) && !servesTests.test(file))).toEqual([])
})

test('the program calls every operation that is registered', () => {
  const code = [...sources].flatMap(([file, code]) => (servesTests.test(file) ? [] : code)).join('\n')
  // Goes by name alone: a word after a dot or a single quote, or the first one in `const { `,
  // counts as called. An operation is looked up by the part after its last dot.
  const called = new Set([...code.matchAll(/(?:[.']|const \{ )(\w+)/g)].map(([, name]) => name))
  const names = [...operationTable(allData).keys()]
  expect(names.filter((name) => !called.has(name.split('.').at(-1)!))).toEqual([])
})

test('only the kit imports the component library', () => {
  const users = files.filter((file) => !file.startsWith('kit/') && /from ['"]@mantine\//.test(sources.get(file) ?? ''))
  expect(users).toEqual([])
})

test('no statement awaits a write and goes on without looking at its answer', () => {
  // The pattern is built from the registered writes, so a new one is covered without a change
  // here. Its lookbehind passes over an `await` that continues an argument, an assignment or an
  // arrow function from the line before.
  const writes = allData.flatMap((data) => data.operations.flatMap((list) => Object.keys(list.writes ?? {})))
  // `await shop.db.checkout(…)` or `await mobileDb(shop).saveRepairJob(…)` as a statement of its own
  const dropped = new RegExp(
    `(?<![(,=>]\\n)^ *(?:if \\(.*\\) |else )?await (?:\\S*|.*calls<.*)\\.(?:${writes.join('|')})\\(`,
    'gm',
  )
  const wrong = [...sources].flatMap(([file, code]) =>
    [...code.matchAll(dropped)].map(([line]) => `${file}: ${line.trim()}…) needs accepted() or refusalOf()`),
  )
  expect(wrong).toEqual([])
})
