import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { coreData } from '../data.ts'
import { nodeFiles } from '../database/files/nodeFiles.ts'
import { ShopStore } from '../database/ShopStore.ts'
import type { Sale } from './sale.ts'

test('a restored backup does not give the numbers again that were printed since', () => {
  const folder = mkdtempSync(join(tmpdir(), 'bill-numbers-'))
  const store = new ShopStore(nodeFiles(folder), [coreData])
  const nextNumber = (uid: string) => {
    const bill = {
      uid,
      description: 'Service',
      amount: 5,
      cost: 0,
      customer: '',
      phone: '',
      onUdhaar: false,
      paidNow: 0,
    }
    return (store.run('quickBill', [bill]).result as Sale).billNumber.slice(-5)
  }
  expect(nextNumber('a')).toBe('00001')
  const backup = store.exportFile()
  expect([nextNumber('b'), nextNumber('c')]).toEqual(['00002', '00003'])
  expect(store.restoreFile(backup)).toBeUndefined()
  expect([nextNumber('d'), nextNumber('e')]).toEqual(['00004', '00005'])
  store.close()
  rmSync(folder, { recursive: true })
})
