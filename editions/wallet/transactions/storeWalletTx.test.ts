import { expect, test, vi } from 'vitest'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { notices } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { walletBook } from '../book/shopWallet.ts'
import type { WalletTxValues } from '../book/walletTxProblem.ts'
import { walletData } from '../data.ts'
import { openWalletEntryForm } from './openWalletEntryForm.tsx'
import { storeWalletTx } from './storeWalletTx.ts'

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

test.each([
  ['to less', { amount: 3000, udhaar: 3000 }, ['Ali ka advance ab Rs 2,000 hai.']],
  ['in his number', { phone: '0300' }, []],
  ['in its note', { note: 'Bijli' }, []],
])('who has paid an entry that is corrected %s keeps his money, and the user is told', async (_how, change, told) => {
  const shop = await openWallet(
    ['sent', { type: 'sale', accountId: 'a', customerName: 'Ali', khata: 'ali', amount: 5000, udhaar: 5000 }],
    ['paid', { type: 'wasooli', customerName: 'Ali', amount: 5000 }],
  )
  const sent = shop.docs.get(walletTxs, 'sent')!
  notices.set([])
  await storeWalletTx(shop, '', { ...sent, ...change }, sent)
  expect(notices.get().map(({ text }) => text)).toEqual(told)
})

test.each([
  ['to neither of two Alis', 'Ali', '0312'],
  ['to nobody of a name that has no khata', 'Aly', ''],
])('a payment goes %s before one is pressed', async (_whose, customerName, phone) => {
  const shop = await openWallet(['first', { ...ali, phone: '0300' }], ['second', { ...ali, phone: '0311' }])
  const typed = { customerName, phone, amount: '900' }
  const answers: unknown[] = []
  vi.mocked(openForm).mockImplementation(async ({ values, save }) => {
    answers.push(await save({ ...values, ...typed }), await save({ ...values, ...typed, khata: 'his' }))
    return undefined
  })
  await openWalletEntryForm(shop, 'wasooli')
  expect(answers).toEqual(['Kis ka khata hai? Chunein.', undefined])
  expect(Object.fromEntries(walletBook(shop).owed)).toEqual({ '0300': 900, '0311': 900, his: -900 })
})

test('the payment of an Ali who owes nothing more can be corrected while two other Alis owe', async () => {
  const shop = await openWallet(
    ['first', { ...ali, phone: '0300' }],
    ['second', { ...ali, phone: '0311' }],
    ['his', ali],
    ['paid', { type: 'wasooli', customerName: 'Ali', amount: 900 }],
  )
  vi.mocked(openForm).mockImplementation(async ({ values, save }) => void (await save({ ...values, amount: '400' })))
  await openWalletEntryForm(shop, 'wasooli', { edited: shop.docs.get(walletTxs, 'paid')! })
  expect([...walletBook(shop).owed.values()]).toEqual([900, 900, 500])
})
