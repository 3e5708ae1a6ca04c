import { pageFiles } from '../core/database/files/pageFiles.ts'
import { ShopStore } from '../core/database/ShopStore.ts'
import { serveStore } from '../core/database/workerLink.ts'
import { operations } from '../core/operations.ts'

// Each folder with operations of its own adds them here: the worker is where the data is.
serveStore(self as unknown as Worker, async () => new ShopStore(await pageFiles(), operations))
