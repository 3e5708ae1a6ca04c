import { type DocOf, docFamily } from '../../../core/database/documents/docFamily.ts'
import { decimal, flag, integer, text } from '../../../core/database/field.ts'

/** The wallets and bank accounts of an agent, and the document "cash" with the opening cash in hand. */
export const walletAccounts = docFamily(
  'ep_accounts',
  '',
  {
    name: text('Account'),
    /** the wallet's or bank's code in the catalogue */
    code: text(),
    /** `wallet`, `bank`, or `cash` for the cash in hand */
    kind: text('wallet'),
    number: text(),
    openingBalance: decimal(),
    buyRate: decimal(10),
    saleRate: decimal(20),
    color: integer(0xff5b4be0),
    /** one that is no longer used stays listed and is not offered for new entries */
    active: flag(true),
    /** warn below this balance; 0: never */
    lowAlert: decimal(),
  },
  { randomKeys: true },
)

export type WalletAccount = DocOf<typeof walletAccounts>

/** The end of one working day: what the books said and what was counted. */
export const walletClosings = docFamily('ep_accounts', 'ep_close_', {
  kind: text('meta'),
  day: text(),
  expected: decimal(),
  counted: decimal(),
  note: text(),
  /** 0 while the day is open again */
  closedAt: integer(),
})
