import { expect, test, vi } from 'vitest'
import { customers } from '#core/khata/party.ts'
import { sales } from '#core/sales/sale.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { askDifference } from './askDifference.ts'
import type { Exchange } from './useExchange.ts'

vi.mock('#kit/overlays/chooseOption.tsx')

const onKhata = (paidNow: number) => ({ onKhata: true, paidNow })

test.each([
  ['who has no advance', 0, 0, {}, {}],
  ['who has an advance of more', -500, 0, {}, onKhata(0)],
  ['who has an advance of less', -100, 0, {}, onKhata(200)],
  ['who pays by bank', -500, 0, { byBank: true }, {}],
  ['who leaves it on his khata', -500, 0, onKhata(0), onKhata(0)],
  ['who has paid the udhaar of the bill since', 0, 250, {}, onKhata(50)],
  ['who has paid it, and pays the rest by bank', 0, 250, { byBank: true }, onKhata(50)],
])(
  'of a difference of 300, the customer %s pays what is no advance',
  async (_who, balanceToGet, paid, typed, terms) => {
    const ali = customers.make({ uid: 'ali', name: 'Ali', balanceToGet })
    const shop = { customers: { byUid: () => ali } } as unknown as ShopController
    const asUsual = { onKhata: false, paidNow: 0 }
    const sale = sales.make({ customerUid: 'ali' })
    const exchange = { sale, input: { ...asUsual, ...typed }, khata: { paid } }
    vi.mocked(chooseOption).mockResolvedValue('advance')
    expect(await askDifference(shop, exchange as Exchange, 300)).toEqual({ ...asUsual, ...terms })
    const tooMuch = { ...exchange, input: onKhata(400) } as Exchange
    await expect(askDifference(shop, tooMuch, 300)).rejects.toThrow('Udhaar wasool')
  },
)
