import { pageFiles } from '../core/database/files/pageFiles.ts'
import { ShopStore } from '../core/database/ShopStore.ts'
import { serveStore } from '../core/database/workerLink.ts'
import { allData } from './data.ts'

serveStore(self as unknown as Worker, async () => new ShopStore(await pageFiles(), allData))
