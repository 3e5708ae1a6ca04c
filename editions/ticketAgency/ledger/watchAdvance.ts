import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { say } from '#kit/texts/say.ts'
import { ledgerOf } from './AgencyLedger.ts'
import { advanceOf } from './account.ts'

/**
 * Call it before a change of what somebody bought. What it answers then says how much of his money is free in his account, if
 * that has become more: who hands it over without writing it down pays his next ticket, too.
 */
export function watchAdvance(shop: ShopController, buyer: string): () => string | false {
  const advance = () => advanceOf(ledgerOf(shop).accountOf(buyer))
  const before = advance()
  return () => {
    const [sum, name] = [money(advance()), ledgerOf(shop).partyName(buyer)]
    return isDue(advance() - before) && say(`${sum} are in the account of ${name}`, `${sum} ${name} ke khate mein jama`)
  }
}
