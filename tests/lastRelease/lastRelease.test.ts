import { existsSync, mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { expect, onTestFinished, test } from 'vitest'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { nodeFiles } from '#core/database/files/nodeFiles.ts'
import { localLink } from '#core/database/localLink.ts'
import { ShopStore } from '#core/database/ShopStore.ts'
import { testData } from '#core/database/testShop.ts'
import { businessTypes } from '#core/kinds.ts'
import { allData } from '#web/data.ts'
import { sampleShops, shopBehind } from '../everyKind/sampleShops.ts'

const shops = businessTypes.map((kind) => ({ kind, file: join(import.meta.dirname, `${kind}.db.gz`) }))

/** What to do when a stored sum is not what the documents give. */
const advice = 'What a family posts has changed. Raise `postVersion` of every family that posts these sums.'

// A kind that has come since then has no file yet.
test.each(shops.filter(({ file }) => existsSync(file)))(
  '$kind: a shop that the last release wrote goes on selling, and its sums are right',
  async ({ kind, file }) => {
    const folder = mkdtempSync(join(tmpdir(), 'tallivo-'))
    onTestFinished(() => rmSync(folder, { recursive: true, force: true }))
    const files = nodeFiles(folder)
    files.write('shop.db', gunzipSync(readFileSync(file)))
    const store = new ShopStore(files, [...allData, testData])
    onTestFinished(() => store.close())
    const wrongSums = () => store.run('inTransaction', [wrongTallies]).result
    const shop = await shopBehind(localLink(store))
    expect(wrongSums(), advice).toEqual([])
    await sampleShops[kind].sell(shop, 'after')
    await sampleShops[kind].trade(shop, 'new')
    expect(wrongSums(), advice).toEqual([])
  },
)
