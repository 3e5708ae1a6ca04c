import { join } from 'node:path'
import { createServer } from 'vite'
import { writeProgram } from './writeProgram.ts'

// Writes a small shop of each kind as this version stores it. Run it at each release, from the released code:
// node tools/run.mjs node tests/lastRelease/write.ts
// With `program` behind it, it also writes the program with which this version's devices sync. `devices.test.ts` says what
// the older one does, and has to follow then.

// Vite loads the work, because the sample shops reach screens, which Node alone cannot read.
const vite = await createServer({
  configFile: false,
  appType: 'custom',
  server: { middlewareMode: true, ws: false, watch: null },
  optimizeDeps: { noDiscovery: true },
})
await vite.ssrLoadModule(join(import.meta.dirname, 'writeShops.ts')).finally(() => vite.close())
if (process.argv[2] === 'program') await writeProgram()
