import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Plugin } from 'vite'

/** Text recognition and the PDF reader: as large as all else together, and few shops use them. */
const usedByFew = [
  /^assets\/tesseract-core/,
  /^assets\/eng\.traineddata/,
  /^assets\/worker\.min/,
  /^assets\/pdf\.worker/,
  /^assets\/pdfFirstPage/,
]

/**
 * Lists the page's files beside them, so that `pageKeeper.js` knows what a device has to keep: `first` the database, which
 * the page does not load itself, and `atFirstUse` what few shops use.
 */
export function listFiles(): Plugin {
  let folder = ''
  return {
    name: 'list-files',
    apply: 'build',
    configResolved: ({ root, build }) => {
      folder = resolve(root, build.outDir)
    },
    closeBundle: () => {
      const all = (readdirSync(folder, { recursive: true }) as string[])
        .filter((name) => statSync(join(folder, name)).isFile())
        .map((name) => name.replaceAll('\\', '/'))
        .sort()
      const version = createHash('sha256')
      for (const name of all) version.update(name).update(readFileSync(join(folder, name)))
      const gone = usedByFew.find((pattern) => !all.some((name) => pattern.test(name)))
      if (gone) throw new Error(`No file is called ${gone} any more.`)
      const atFirstUse = all.filter((name) => usedByFew.some((pattern) => pattern.test(name)))
      const list = {
        version: version.digest('hex').slice(0, 16),
        first: withAllItNames(folder, all, /^assets\/database\.worker/),
        files: all.filter((name) => !atFirstUse.includes(name)),
        atFirstUse,
      }
      writeFileSync(join(folder, 'files.json'), JSON.stringify(list))
    },
  }
}

/** A script, the files that it names, those that these name, and so on. */
function withAllItNames(folder: string, all: string[], script: RegExp): string[] {
  const found = new Set(all.filter((name) => script.test(name)))
  for (const name of found) {
    if (!name.endsWith('.js')) continue
    const named = new Set(readFileSync(join(folder, name), 'utf8').match(/[\w.-]+\.(js|wasm)\b/g))
    for (const file of all) if (named.has(file.replace('assets/', ''))) found.add(file)
  }
  return [...found]
}
