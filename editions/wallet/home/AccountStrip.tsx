import { useShop } from '../../../core/shop/useShop.ts'
import { Button } from '../../../kit/buttons/Button.tsx'
import { BankLogo } from '../../../kit/icons/BankLogo.tsx'
import { Money } from '../../../kit/surfaces/Money.tsx'
import { openEntry } from '../../../shell/menu/MenuEntry.ts'
import { useRecordOpeners } from '../../../shell/menu/recordScreens.tsx'
import { accountEntries } from '../accounts/menu.ts'
import { walletBook } from '../book/shopWallet.ts'
import css from './AccountStrip.module.css'
import { accountColour } from './accountColour.ts'

/** The agent's wallets and bank accounts with what they hold. */
export function AccountStrip({ hidden }: { hidden: boolean }) {
  const book = useShop(walletBook)
  const open = useRecordOpeners().walletAccount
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
      {book.accounts.map(({ uid, name, code, color }) => (
        <button key={uid} type="button" className={css.account} onClick={() => (open ? open({ uid }) : openAll())}>
          <BankLogo code={code} size={30} colour={accountColour(color)} />
          <span>
            <small>{name.replace(/ \(.*\)/, '')}</small>
            <b>
              <Money amount={book.balanceOf(uid)} hidden={hidden} />
            </b>
          </span>
        </button>
      ))}
    </div>
  )
}
