import { expect, test, vi } from 'vitest'
import { createDoc, liveDocs, removeDoc } from '#core/database/documents/familyDocs.ts'
import { wrongTallies } from '#core/database/documents/tallies.ts'
import { documentTestData, testBills } from '#core/database/documents/testFamilies.ts'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { saveFile } from '#documents/files/saveFile.ts'
import { pickFile } from '#kit/files/pickFile.ts'
import { sharedData } from '../data.ts'
import { backupPiece, readBackupFile, restoreDocs } from './backupDocs.ts'
import { type EditionBackup, restoreBackupFile, saveBackupFile } from './editionBackup.tsx'

vi.mock('#documents/files/saveFile.ts')
vi.mock('#kit/files/pickFile.ts')
vi.mock('#kit/overlays/notice.ts')

const marker = 'Tallivo Auto Parts'
const { collection } = testBills
const read = (content: unknown) => readBackupFile(JSON.stringify(content), marker, [collection])

function backupOf(shop: ReturnType<typeof testShop<typeof documentTestData>>) {
  const pieces: string[] = []
  for (let after: string | undefined = ''; after !== undefined; ) {
    const piece = shop.tx((tx) => backupPiece(tx, collection, after!))
    if (piece.json) pieces.push(piece.json)
    after = piece.last
  }
  return read({ app: marker, docs: { [collection]: JSON.parse(`[${pieces.join(',')}]`) } })!
}

test('a backup of several pieces restores into an empty shop, without what was deleted before it', () => {
  const shop = testShop(documentTestData)
  const bills = shop.tx((tx) => Array.from({ length: 2_100 }, (_, no) => createDoc(tx, testBills, { no })))
  shop.tx((tx) => removeDoc(tx, testBills, bills[0].uid))
  const other = testShop(documentTestData)
  expect(other.tx((tx) => restoreDocs(tx, backupOf(shop).docs))).toBe(2_100)
  expect(other.tx((tx) => liveDocs(tx, testBills))).toEqual(shop.tx((tx) => liveDocs(tx, testBills)))
  expect(other.tx(wrongTallies)).toEqual([])
})

test('a restore brings back what was deleted since, and keeps what was made since', () => {
  const shop = testShop(documentTestData)
  const first = shop.tx((tx) => createDoc(tx, testBills, { no: 1 }))
  const { docs } = backupOf(shop)
  shop.tx((tx) => [removeDoc(tx, testBills, first.uid), createDoc(tx, testBills, { no: 2 })])
  shop.tx((tx) => restoreDocs(tx, docs))
  expect(shop.tx((tx) => liveDocs(tx, testBills).map(({ no }) => no)).sort()).toEqual([1, 2])
})

test('only this kind’s file is read, and of it only sound documents of its own collections', () => {
  expect(readBackupFile('{"app":', marker, [collection])).toBeUndefined()
  expect(read({ app: 'Tallivo Hardware Store', docs: {} })).toBeUndefined()
  const good = { uid: 'bill_1', data: {} }
  const file = read({ app: marker, docs: { [collection]: [good, { uid: 7, data: {} }, null], profile: [good], x: 1 } })
  expect(file).toMatchObject({ count: 4, docs: [{ collection, ...good }] })
})

test('the question before a restore warns of another shop’s backup', async () => {
  const confirm = vi.fn<NonNullable<EditionBackup['confirm']>>().mockResolvedValue(false)
  const backup: EditionBackup = { name: 'Auto Parts', stem: 'autoparts', collections: [collection], confirm }
  async function shopOf(email: string, shopName: string) {
    const { store, do: calls } = testShop(sharedData)
    calls.saveProfile({ email, shopName, businessType: 'autoparts', ownerName: '', mobile: '', city: '', createdAt: 1 })
    const shop = new ShopController(localLink(store), { notice: () => {} } as unknown as Ports)
    await shop.readPreferences()
    await shop.readLists().all
    return shop
  }
  const lahore = await shopOf('lahore@shop.pk', 'Lahore Parts')
  const karachi = await shopOf('karachi@shop.pk', 'Karachi Parts')
  await saveBackupFile(lahore, backup)
  const saved = await (vi.mocked(saveFile).mock.calls[0][0] as Blob).text()
  const { account: _, ...older } = JSON.parse(saved)

  async function warning(shop: ShopController, file: string) {
    vi.mocked(pickFile).mockResolvedValueOnce(new File([file], 'backup.json'))
    await restoreBackupFile(shop, backup)
    return confirm.mock.lastCall?.[1]
  }
  const ofOtherShop = 'doosri dukaan "Lahore Parts"'
  expect(await warning(karachi, saved)).toContain(ofOtherShop)
  expect(await warning(lahore, saved)).not.toContain(ofOtherShop)
  expect(await warning(karachi, JSON.stringify(older))).not.toContain(ofOtherShop)
})
