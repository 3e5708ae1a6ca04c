import './olderBrowsers.ts'
import { serveStore } from '#core/database/workerLink.ts'

// Opening the files is mostly waiting, so the rules of all kinds are compiled meanwhile.
serveStore(self as unknown as Worker, async () => {
  const [files, { ShopStore }, { allData }] = await Promise.all([
    import('#core/database/files/pageFiles.ts').then(({ pageFiles }) => pageFiles()),
    import('#core/database/ShopStore.ts'),
    import('./data.ts'),
  ])
  return new ShopStore(files, allData)
})
