import type { Refused } from '#core/database/refusal.ts'
import { halfRupee } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { doubted } from '#kit/overlays/doubted.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { accountForMode, cashBankAccounts } from '../../posting/accounts.ts'
import { accountBalance } from '../../posting/balances.ts'
import type { Payment } from '../../posting/payment.ts'

/** Pays a supplier; asks first when the cash or the bank account holds less. */
export async function payFromAccount(
  shop: ShopController,
  supplierId: string,
  payment: Payment & { date?: string },
): Promise<string | Refused> {
  const code = payment.account ?? accountForMode(payment.mode ?? 'Cash')
  const held = accountBalance(shop, code)
  if (payment.amount > held + halfRupee) {
    const name = cashBankAccounts(shop).find((account) => account.code === code)?.name ?? code
    const text = `${name} mein ${money(held)} hain`
    const question = `${text}, aap ${money(payment.amount)} de rahe hain. Phir bhi save karein?`
    const refused = await doubted({
      title: 'Itne paise nahi',
      text: question,
      yes: 'Haan, save karein',
      field: `${text}.`,
    })
    if (refused) return { refused }
  }
  return agencyCalls(shop).paySupplier(supplierId, payment)
}
