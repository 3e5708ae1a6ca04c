import { expect, test } from 'vitest'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { walletSlipReceipt } from './walletSlipReceipt.ts'

const shop = { name: 'Madina', address: '', phone: '', currency: 'PKR', businessType: 'general' as const }
const soldAt = new Date(2026, 0, 31, 15, 5).getTime()

test('a wallet slip hides the identity card and counts the charges', () => {
  const read = (data: object, uid = 'abcx7k2pq') =>
    walletTxs.read({
      collection: 'ep_tx',
      uid,
      updatedAt: 0,
      data: { createdAt: soldAt, amount: 5000, charges: 50, ...data },
    })
  const options = { bankNameFor: (code: string) => (code === 'HBL' ? 'Habib Bank' : code) }
  const slip = walletSlipReceipt(
    shop,
    read({ type: 'sale', cnic: '35202-1234567-9', custBank: 'HBL', udhaar: 1050 }),
    options,
  )
  expect(slip).toMatchObject({ billNo: 'EP-X7K2PQ', total: 5050, totalLabel: 'KUL CASH', stamp: 'UDHAAR' })
  expect(slip.metaRows).toContainEqual(['CNIC', '35202-*******-9'])
  expect(slip.metaRows).toContainEqual(['Kis mein gaya', 'Habib Bank'])
  expect(slip.paidRows).toEqual([['Abhi diye', 'PKR 4,000']])
  expect(walletSlipReceipt(shop, read({ type: 'buy' }), options)).toMatchObject({
    total: 4950,
    totalLabel: 'CASH DIYA',
  })
  expect(walletSlipReceipt(shop, read({ cnic: '352021234567' }, ''), options).qrData).toBe(
    'TALLIVO|EP|EP-311505|5000|20260131',
  )
})
