import { useShopController } from '#core/shop/useShop.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { findAccount } from '../posting/accounts.ts'

/** For a form of ledger lines: the profit counts the expenses that are recorded as such, and no line entered by hand. */
export function UncountedExpense({ accountKeys }: { accountKeys: readonly string[] }) {
  const shop = useShopController()
  if (!accountKeys.some((key) => key && findAccount(shop, key)?.group === 'Expenses')) return null
  return (
    <InfoBox tone="warning">
      Yahan likha kharcha Profit & Loss mein nahi ginta. Isay menu ke "Office Expenses" mein likhein, yahan dobara nahi.
    </InfoBox>
  )
}
