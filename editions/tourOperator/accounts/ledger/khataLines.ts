import type { ShopController } from '#core/shop/ShopController.ts'
import { buildPartyStatement, partyRefFor, statementFamilies } from '../../khata/partyStatement.ts'
import type { AccountLine } from '../../posting/accountLines.ts'

/**
 * The account of a client or a supplier as his khata has it, the oldest line first: the ledger knows a client's tickets and
 * counter sales only by what is paid, and has a ticket's cost on the day on which it was entered. Nothing for any other id, and
 * while older records are still being read.
 */
export function khataLines(shop: ShopController, id: string): AccountLine[] | undefined {
  const party = partyRefFor(shop, id, id)
  if (!party || !shop.docs.loaded(...statementFamilies)) return undefined
  // one who is both has an account for each side
  const otherSide = party.client?.uid === id ? { supplier: undefined } : { client: undefined }
  return buildPartyStatement(shop, { ...party, ...otherSide }).rows.map((row) => ({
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
