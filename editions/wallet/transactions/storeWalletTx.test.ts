import { expect, test, vi } from 'vitest'
import { readFields } from '#core/database/field.ts'
import { localLink } from '#core/database/localLink.ts'
import { testShop } from '#core/database/testShop.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { cashId, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { askYesNo } from '#kit/overlays/confirm.tsx'
import { notices } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { walletBook } from '../book/shopWallet.ts'
import type { WalletTxValues } from '../book/walletTxProblem.ts'
import { walletData } from '../data.ts'
import { openWalletEntryForm } from './openWalletEntryForm.tsx'
import { anothersNumber, payByAdvance, storeWalletTx, withKnownNumber } from './storeWalletTx.ts'

vi.mock('#kit/overlays/chooseOption.tsx')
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
const umar = { ...ali, customerName: 'Umar', phone: '0311' }

test.each([
  ['from his advance', 'advance', 'sale', { phone: '0300' }, [5100, 0]],
  ['in cash beside it', 'cash', 'sale', { phone: '0300' }, [10_100, -5000]],
  ['by somebody else', undefined, 'sale', { phone: '0312' }, [10_100, -5000]],
  ['to his number by Umar', undefined, 'sale', { phone: '0300', customerName: 'Umar' }, [10_100, -5000]],
  ['and cash is paid out', undefined, 'buy', { phone: '0300' }, [0, -5000]],
])('money that a customer has left at the shop is sent %s', async (_how, answer, type, customer, [drawer, owed]) => {
  const left = { type: 'wasooli', customerName: 'Ali', phone: '0300', amount: 5000 }
  const shop = await openWallet(['left', left], ['other', umar])
  vi.mocked(chooseOption).mockReset().mockResolvedValue(answer)
  const given = { type, ...customer, accountId: 'a', amount: 5000, charges: type === 'sale' ? 100 : 0 }
  const typed = readFields(walletTxs.fields, given) as WalletTxValues
  const values = await payByAdvance(shop, typed)
  await storeWalletTx(shop, 'sent', values!)
  expect([walletBook(shop).balanceOf(cashId), walletBook(shop).owed.get('0300') ?? 0]).toEqual([drawer, owed])
  expect(chooseOption).toHaveBeenCalledTimes(answer ? 1 : 0)
})

test.each([
  ['to less', { amount: 3000, udhaar: 3000 }, ['Ali ka advance ab Rs 2,000 hai.']],
  ['in his number', { phone: '0300' }, [expect.stringMatching(/^Ali ka advance ab Rs 5,000 hai.\nUs ki wasooli/)]],
  ['in its note', { note: 'Bijli' }, []],
])('who has paid an entry that is corrected %s keeps his money, and the user is told', async (_how, change, told) => {
  const shop = await openWallet(
    ['sent', { type: 'sale', accountId: 'a', customerName: 'Ali', amount: 5000, udhaar: 5000 }],
    ['paid', { type: 'wasooli', customerName: 'Ali', amount: 5000 }],
  )
  const sent = shop.docs.get(walletTxs, 'sent')!
  notices.set([])
  await storeWalletTx(shop, '', { ...sent, ...change }, sent)
  expect(notices.get().map(({ text }) => text)).toEqual(told)
})

test('a payment under a number that nobody has goes to neither of two Alis who owe', async () => {
  const shop = await openWallet(['first', { ...ali, phone: '0300' }], ['second', { ...ali, phone: '0311' }])
  const typed = { customerName: 'Ali', phone: '0312', amount: '900' }
  vi.mocked(openForm).mockImplementation(async ({ values, save }) => void (await save({ ...values, ...typed })))
  await expect(openWalletEntryForm(shop, 'wasooli')).rejects.toThrow('2 customers')
})

test.each([
  ['another customer', 'Umar', 900, true],
  ['somebody new', 'Bilal', 900, true],
  ['somebody new, and owes nothing', 'Bilal', 0, false],
  ['himself, written in another way', 'Aly Raza', 900, false],
])('the user is asked whose khata it is when Ali has his number beside the name of %s', async (...row) => {
  const [, name, udhaar, isAsked] = row
  const shop = await openWallet(
    ['his', { ...ali, phone: '0300', udhaar }],
    ['other', umar],
    // in cash
    ['toHim', { ...ali, phone: '0300', udhaar: 0, customerName: name }],
  )
  const typed = readFields(walletTxs.fields, { ...ali, phone: '0300', customerName: name }) as WalletTxValues
  expect(!!anothersNumber(walletBook(shop), typed)).toBe(isAsked)
})

test.each([
  ['of his, once he is known', 'umar', true, '0311'],
  ['of another Umar', 'Umar', false, ''],
  ['of somebody new', 'Bilal', undefined, ''],
  ['of Ali, whose khata has no number', 'Ali', undefined, ''],
])('udhaar under a name alone goes on the khata %s', async (_whose, customerName, answer, phone) => {
  const shop = await openWallet(['his', ali], ['other', umar])
  vi.mocked(askYesNo).mockReset().mockResolvedValue(answer)
  const typed = readFields(walletTxs.fields, { ...ali, customerName }) as WalletTxValues
  expect(await withKnownNumber(walletBook(shop), typed)).toEqual({ ...typed, phone })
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
