import { type DocOf, docFamily } from '#core/database/documents/docFamily.ts'
import { decimal, flag, integer, text } from '#core/database/field.ts'
import { systemSource } from '#core/database/source.ts'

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
    deletedAt: integer(),
  },
  { onRestore: 'overwrite', keptOnRestore: ['openingBalance'], randomKeys: true, deletion: 'mark' },
)

export type WalletAccount = DocOf<typeof walletAccounts>

/** Without an underscore, which marks the other documents of the collection. */
export const newAccountId = (): string => systemSource.newUid()

/** An account's colour is stored as one ARGB number. */
export const accountColour = (argb: number): string => `#${(argb & 0xffffff).toString(16).padStart(6, '0')}`

export const argbOf = (colour: string): number => Number.parseInt(`ff${colour.slice(1)}`, 16)

/** The code of an account that is not in the catalogue: "City Cash Wallet" is CCW. */
export const initialsCode = (name: string): string =>
  name
    .split(/\s+/)
    .slice(0, 3)
    .map(([first]) => first.toUpperCase())
    .join('')
