import { preparePageOfShop } from './preparePage.ts'

// Only serving needs the page; the operator's commands (`npm run server -- help`) do not wait for it.
if (process.argv.length > 2 || preparePageOfShop()) await import('#server/main.ts')
else process.exitCode = 1
