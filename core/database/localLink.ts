import type { DatabaseLink } from './DatabaseLink.ts'
import type { ShopStore } from './ShopStore.ts'

/** A link to a store in the same thread. */
export const localLink = (store: ShopStore): DatabaseLink => ({
  families: store.families,
  run: async (operation, args) => store.run(operation, args),
  readPreferences: async () => store.readPreferences(),
  readTable: async (name, after, limit) => store.readTable(name, after, limit),
  filledFamilies: async (names) => store.filledFamilies(names),
  readDocRowIds: async (family) => store.readDocRowIds(family),
  readDocs: async (collection, rowIds) => store.readDocs(collection, rowIds),
  readTallies: async () => store.readTallies(),
  exportFile: async () => store.exportFile(),
  otherShopIn: async (bytes) => store.otherShopIn(bytes),
  restoreFile: async (bytes) => store.restoreFile(bytes),
  beginEmpty: async () => store.beginEmpty(),
  hasFiles: async () => store.hasFiles(),
  close: async () => store.close(),
})
