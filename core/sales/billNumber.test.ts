import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { coreData } from '../data.ts'
import { nodeFiles } from '../database/files/nodeFiles.ts'
import { ShopStore } from '../database/ShopStore.ts'
import type { Product } from '../products/product.ts'
import { testBill } from './checkout/testBill.ts'
import type { Sale } from './sale.ts'

test('a restored backup does not give the numbers again that were printed since', () => {
  const folder = mkdtempSync(join(tmpdir(), 'bill-numbers-'))
  const store = new ShopStore(nodeFiles(folder), [coreData])
  const tea = store.run('saveProductEntry', [{ product: { name: 'Tea', salePrice: 5, stockQuantity: 9 } }])
    .result as Product
  const nextNumber = (uid: string) =>
    (store.run('checkout', [testBill(uid, [[tea, 1]])]).result as Sale).billNumber.slice(-5)
  expect(nextNumber('a')).toBe('00001')
  const backup = store.exportFile()
  expect([nextNumber('b'), nextNumber('c')]).toEqual(['00002', '00003'])
  expect(store.restoreFile(backup)).toBeUndefined()
  expect([nextNumber('d'), nextNumber('e')]).toEqual(['00004', '00005'])
  store.close()
  rmSync(folder, { recursive: true })
})
