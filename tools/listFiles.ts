import { createHash } from 'node:crypto'
import { readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import type { Plugin } from 'vite'

/** Lists the page's files beside them, so that `pageKeeper.js` knows what a device has to keep. */
export function listFiles(): Plugin {
  let folder = ''
  return {
    name: 'list-files',
    apply: 'build',
    configResolved: ({ root, build }) => {
      folder = resolve(root, build.outDir)
    },
    closeBundle: () => {
      const files = (readdirSync(folder, { recursive: true }) as string[])
        .filter((name) => statSync(join(folder, name)).isFile())
        .map((name) => name.replaceAll('\\', '/'))
        .sort()
      const version = createHash('sha256')
      for (const name of files) version.update(name).update(readFileSync(join(folder, name)))
      const list = { version: version.digest('hex').slice(0, 16), files }
      writeFileSync(join(folder, 'files.json'), JSON.stringify(list))
    },
  }
}
