import { mkdirSync, readdirSync, renameSync } from 'node:fs'
import { join } from 'node:path'
import { createServer } from 'vite'
import { writeProgram } from './writeProgram.ts'

// Writes a small shop of each kind as this version stores it, and keeps those of the release before in `before/`. Run it at
// each release, from the released code:
// node tools/run.mjs node tests/lastRelease/write.ts
// With `program` behind it, it also writes the program with which this version's devices sync. `devices.test.ts` says what
// the older one does, and has to follow then.
const before = join(import.meta.dirname, 'before')
mkdirSync(before, { recursive: true })
for (const name of readdirSync(import.meta.dirname).filter((file) => file.endsWith('.db.gz')))
  renameSync(join(import.meta.dirname, name), join(before, name))

// Vite loads the work, because the sample shops reach screens, which Node alone cannot read.
const vite = await createServer({
  configFile: false,
  appType: 'custom',
  server: { middlewareMode: true, ws: false, watch: null },
  optimizeDeps: { noDiscovery: true },
})
await vite.ssrLoadModule(join(import.meta.dirname, 'writeShops.ts')).finally(() => vite.close())
if (process.argv[2] === 'program') await writeProgram()
