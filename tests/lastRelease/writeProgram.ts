import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { build, type Rolldown } from 'vite'

/** Keeps this version's own program, as one file without its packages. */
export async function writeProgram(): Promise<void> {
  const ssr = join(import.meta.dirname, 'program.ts')
  const built = await build({ configFile: false, logLevel: 'warn', build: { ssr, write: false, minify: true } })
  const [{ code }] = (built as Rolldown.RolldownOutput).output
  writeFileSync(join(import.meta.dirname, 'program.mjs.gz'), gzipSync(code, { level: 9 }))
}
