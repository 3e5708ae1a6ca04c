import { useShop } from '#core/shop/useShop.ts'
import { shortName } from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { AccountLogo } from '../accounts/accountViews.tsx'
import { accountEntries } from '../accounts/menu.ts'
import { walletBook } from '../book/shopWallet.ts'
import css from './AccountStrip.module.css'

/** The agent's wallets and bank accounts with what they hold. */
export function AccountStrip({ hidden }: { hidden: boolean }) {
  const book = useShop(walletBook)
  const openAll = () => openEntry(accountEntries.walletAccounts)
  if (book.accounts.length === 0) {
    return (
      <div className={css.strip}>
        <Button wide icon="bank" label="Apne accounts add karein" onPress={openAll} />
      </div>
    )
  }
  return (
    <div className={css.strip}>
      {book.accounts.map((account) => (
        <button
          key={account.uid}
          type="button"
          className={css.account}
          onClick={() => openEntry(accountEntries.walletLedger, { recordId: account.uid })}
        >
          <AccountLogo account={account} size={30} />
          <span>
            <small>{shortName(account.name)}</small>
            <b>
              <Money amount={book.balanceOf(account.uid)} hidden={hidden} />
            </b>
          </span>
        </button>
      ))}
    </div>
  )
}
