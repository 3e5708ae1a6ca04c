import { join } from 'node:path'
import { createServer } from 'vite'
import { writeProgram } from './writeProgram.ts'

// Writes a small shop of each kind as this version stores it, and the program with which its devices sync. Run it at each release, from the released code:
// node tools/run.mjs node tests/lastRelease/write.ts
// Vite loads the work, because the sample shops reach screens, which Node alone cannot read.
const vite = await createServer({
  configFile: false,
  appType: 'custom',
  server: { middlewareMode: true, ws: false, watch: null },
  optimizeDeps: { noDiscovery: true },
})
await vite.ssrLoadModule(join(import.meta.dirname, 'writeShops.ts')).finally(() => vite.close())
await writeProgram()
