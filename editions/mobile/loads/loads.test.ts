import { expect, it } from 'vitest'
import { liveDocs } from '#core/database/documents/familyDocs.ts'
import { testShop } from '#core/database/testShop.ts'
import { dayKey } from '#core/formats/dates.ts'
import { closedDayText, walletClosings } from '#editions/shared/wallet/walletClosing.ts'
import { walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { mobileData } from '../data.ts'

it('loads are neither added nor deleted on a day that the wallet has closed', () => {
  const shop = testShop(mobileData)
  const load = { accountName: 'Jazz', amount: 100, profit: 3, phone: '' }
  const stored = () => shop.tx((tx) => liveDocs(tx, walletTxs))
  const closeAt = (closedAt: number) =>
    shop.do.upsertDoc(walletClosings.write({ closedAt }, walletClosings.keyOf(dayKey(shop.source.time))))
  shop.do.addLoad('first', load)

  closeAt(shop.source.time)
  expect(shop.do.addLoad('second', load)).toEqual({ refused: closedDayText })
  expect(shop.do.deleteLoad('first')).toEqual({ refused: closedDayText })
  expect(stored()).toMatchObject([{ uid: 'first', type: 'load', commission: 3 }])

  closeAt(0)
  shop.do.deleteLoad('first')
  expect(stored()).toEqual([])
})
