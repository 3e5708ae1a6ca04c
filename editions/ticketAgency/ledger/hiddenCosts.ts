import { say } from '#core/formats/say.ts'
import { buys } from '../expenses/expense.ts'
import { netCost } from '../tickets/ticket.ts'
import { buildAccount, creditsOf, type PartyAccount } from './account.ts'
import { roundedSum } from './entries.ts'

/**
 * A supplier's account for who may not see costs: every balance is true, but no row tells what one sale has cost. All that was
 * bought from him to be sold is one purchase on the day of the oldest.
 */
export function joinPurchases(account: PartyAccount): PartyAccount {
  const { bought, itemsBought, payable, lastActivity } = account
  const ownUse = itemsBought.filter(({ sale }) => sale <= 0)
  const resold = itemsBought.filter((item) => !ownUse.includes(item))
  const hidden = [...bought, ...resold]
  if (hidden.length === 0) return account
  const { date, createdAt } = hidden.reduce((oldest, one) => (oldest.date < one.date ? oldest : one))
  const joined = {
    ...buys.make(),
    ...{ uid: 'joined', updatedAt: 0, date, createdAt, mode: '' },
    item: say('All purchases', 'Tamam purchases'),
    buy: roundedSum(bought, netCost) + roundedSum(resold, ({ buy }) => buy),
    paid: roundedSum(resold, ({ paid }) => paid),
  }
  // what went back depends on the day of each purchase
  const shown = buildAccount({ ...account, bought: [], itemsBought: [...ownUse, joined] }, creditsOf(account))
  return { ...shown, lastActivity, payable: { ...shown.payable, aged: payable.open } }
}
