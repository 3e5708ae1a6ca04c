import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { walletBook } from '../book/shopWallet.ts'
import type { WalletTxValues } from '../book/walletTxProblem.ts'
import { walletData } from '../data.ts'
import { openWalletEntryForm } from './openWalletEntryForm.tsx'

vi.mock('#kit/overlays/confirm.tsx')
vi.mock('#kit/overlays/openForm.tsx')

async function openWallet(...txs: [uid: string, values: Partial<WalletTxValues>][]) {
  const data = testShop(walletData)
  data.do.addWalletAccount('a', { name: 'A' })
  for (const [uid, values] of txs) data.do.addWalletTx(uid, values)
  const shop = new ShopController(localLink(data.store), {} as Ports)
  await shop.readLists().all
  return shop
}

const ali = { type: 'sale', accountId: 'a', customerName: 'Ali', amount: 900, udhaar: 900 }

test('who pays by his name alone pays what he owes under his number', async () => {
  const shop = await openWallet(['first', { ...ali, phone: '0300' }], ['other', { ...ali, customerName: 'Umar' }])
  const typed = { customerName: 'ali', amount: '900' }
  vi.mocked(openForm).mockImplementation(async ({ values, save }) => void (await save({ ...values, ...typed })))
  await openWalletEntryForm(shop, 'wasooli')
  expect(Object.fromEntries(walletBook(shop).owed)).toEqual({ umar: 900 })
})

test('a payment that is opened from a customer is his, also beside a namesake', async () => {
  const shop = await openWallet(['his', { ...ali, phone: '0300' }], ['another', { ...ali, khata: 'other' }])
  vi.mocked(openForm).mockImplementation(async ({ values, save }) => void (await save(values)))
  await openWalletEntryForm(shop, 'wasooli', { customerKey: 'other' })
  expect(Object.fromEntries(walletBook(shop).owed)).toEqual({ '0300': 900 })
})

test('a payment that is corrected stays on its khata, whoever of that name has come since', async () => {
  const shop = await openWallet(
    ['his', { ...ali, phone: '0300' }],
    ['paid', { type: 'wasooli', customerName: 'Ali', khata: '0300', amount: 900 }],
    ['another', { ...ali, phone: '0311' }],
  )
  vi.mocked(openForm).mockImplementation(async ({ values, save }) => void (await save({ ...values, amount: '400' })))
  await openWalletEntryForm(shop, 'wasooli', { edited: shop.docs.get(walletTxs, 'paid')! })
  expect(Object.fromEntries(walletBook(shop).owed)).toEqual({ '0300': 500, '0311': 900 })
})
