import type { ShopController } from '#core/shop/ShopController.ts'
import { buildPartyStatement, partyRefFor, statementFamilies } from '../../khata/partyStatement.ts'
import type { AccountLine } from '../../posting/accountLines.ts'

/**
 * A client's account as his khata has it, the oldest line first: the ledger knows his tickets and counter sales only by what
 * is paid. Nothing for an id that is no client's, and while older records are still being read.
 */
export function clientLines(shop: ShopController, id: string): AccountLine[] | undefined {
  const party = partyRefFor(shop, id)
  if (!party || !shop.docs.loaded(...statementFamilies)) return undefined
  return buildPartyStatement(shop, { ...party, supplier: undefined }).rows.map((row) => ({
    line: {
      dt: row.kind === 'open' ? '' : `${row.date} ${row.time}`,
      ref: `${row.reference} ${row.subReference}`.trim(),
      desc: row.detail,
      amount: row.lena + row.dena,
      dr: '',
      cr: '',
      mode: '',
    },
    isDebit: row.lena > 0,
  }))
}
