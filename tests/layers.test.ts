import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join, relative } from 'node:path'
import { expect, test } from 'vitest'

const root = join(import.meta.dirname, '..')
const page = ['core', 'kit', 'documents', 'lan', 'shell', 'store']

/** What each folder may import from besides itself. `web`, `tools` and `tests` may use everything. */
const below: Record<string, string[]> = {
  core: [],
  hub: ['core'],
  server: ['core', 'hub'],
  kit: ['core'],
  documents: ['core', 'kit'],
  lan: ['core', 'kit'],
  shell: ['core', 'kit', 'documents', 'lan'],
  store: page,
  editions: page,
  app: ['core', 'hub', 'server'],
}

/** Editions are rooms of their own: none may use another. */
const roomOf = (path: string) => path.split('/', path.startsWith('editions/') ? 2 : 1).join('/')

function importsOf(file: string): string[] {
  const code = readFileSync(join(root, file), 'utf8')
  const found = code.matchAll(/(?:\bfrom|\bimport|\bimport\(|\bURL\()\s*['"](\.{1,2}\/[^'"]+)['"]/g)
  return [...found].map(([, path]) => relative(root, join(root, file, '..', path)))
}

const folders = Object.keys(below).filter((folder) => existsSync(join(root, folder)))
const files = folders.flatMap((folder) =>
  readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
    .filter((name) => /\.tsx?$/.test(name) && !/\.test\.tsx?$/.test(name))
    .map((name) => join(folder, name)),
)

test('imports only point downwards', () => {
  const wrong = files.flatMap((file) => {
    const room = roomOf(file)
    const allowed = [room, ...below[file.split('/')[0]]]
    return importsOf(file)
      .filter((imported) => !allowed.includes(roomOf(imported)))
      .map((imported) => `${file} may not import ${imported}: ${room} may use only ${allowed.join(', ')}`)
  })
  expect(wrong).toEqual([])
})

test('only the kit imports the component library', () => {
  const outside = files.filter((file) => !file.startsWith('kit/'))
  const users = outside.filter((file) => /from ['"]@mantine\//.test(readFileSync(join(root, file), 'utf8')))
  expect(users).toEqual([])
})
