import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { localLink } from '#core/database/localLink.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { businessTypes } from '#core/kinds.ts'
import { allData } from '#web/data.ts'
import { sampleShops, shopBehind } from '../everyKind/sampleShops.ts'

for (const kind of businessTypes) {
  const folder = mkdtempSync(join(tmpdir(), 'tallivo-release-'))
  const files = nodeFiles(folder)
  const store = new ShopStore(files, allData)
  const shop = await shopBehind(localLink(store))
  const { fill, sell, trade } = sampleShops[kind]
  await fill(shop)
  await sell(shop, 'before')
  await trade(shop, 'old')
  shop.end()
  store.close()
  const file = files.open('shop.db')
  file.exec('VACUUM')
  file.close()
  const packed = gzipSync(files.read('shop.db'), { level: 9 })
  writeFileSync(join(import.meta.dirname, `${kind}.db.gz`), packed)
  rmSync(folder, { recursive: true })
  console.log(`${kind}: ${Math.ceil(packed.length / 1024)} KB`)
}
