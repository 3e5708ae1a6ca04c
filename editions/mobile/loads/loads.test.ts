import { expect, it } from 'vitest'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { testShop } from '#core/database/testShop.ts'
import { dayKey } from '#core/formats/dates.ts'
import { closedDayText, walletClosings } from '#editions/shared/wallet/walletClosing.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { mobileData } from '../data.ts'

it('a load that the wallet’s closing has counted is not deleted, and who comes later gets his', () => {
  const shop = testShop(mobileData)
  const load = { accountName: 'Jazz', amount: 100, profit: 3, phone: '' }
  const stored = () => shop.tx((tx) => liveDocs(tx, walletTxs))
  const closeAt = (closedAt: number) =>
    shop.do.upsertDoc(walletClosings.write({ closedAt }, walletClosings.keyOf(dayKey(shop.source.time))))
  shop.do.addLoad('first', load)

  closeAt(shop.source.time)
  shop.source.time += 1
  shop.do.addLoad('second', load)
  expect(shop.do.deleteLoad('first')).toEqual({ refused: closedDayText })
  shop.do.deleteLoad('second')
  expect(stored()).toMatchObject([{ uid: 'first', type: 'load', commission: 3 }])

  closeAt(0)
  shop.do.deleteLoad('first')
  expect(stored()).toEqual([])
})
