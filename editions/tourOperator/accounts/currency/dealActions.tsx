/*
 * Opens the form that records or edits a currency deal, offers its deletion, and exports deals as
 * CSV. Saving runs from typedDeal through the fields to dealEntry and on to saveForexDeal, and a
 * refusal goes back to the form. Rights decide what a user can start, and cost visibility decides
 * which columns are exported.
 */
import { accepted, refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { hasAgencyRight, requireAgencyRight } from '../../access/agencyUser.ts'
import type { RowAction } from '../../access/listParts.tsx'
import { isCostVisible } from '../../access/Profit.tsx'
import { exportTourCsv } from '../../papers/handOut.ts'
import { saveTarget } from '../../posting/batch.ts'
import { type CurrencyDeal, currencyDeals, dealSummary } from './currencyDeal.ts'
import { DealFields, dealEntry, typedDeal } from './DealFields.tsx'

export const dealSaved = '✅ Currency deal save ho gayi!'

export async function showCurrencyDealForm(shop: ShopController, deal?: CurrencyDeal): Promise<void> {
  requireAgencyRight(shop, deal ? 'currency:e' : 'currency:c')
  // Taken once per opened form, so each attempt to save from it passes the same target.
  const target = saveTarget(currencyDeals, deal)
  await openForm({
    title: deal ? 'Edit Currency Deal' : 'Record New Deal',
    subtitle: 'Auto-posts to ledger • Currency Buy & Sale',
    width: 620,
    values: typedDeal(deal),
    fields: (form) => <DealFields form={form} edited={deal} withPhone />,
    saveLabel: deal ? 'Update Deal' : 'Confirm & Post Deal',
    saved: dealSaved,
    save: async (typed) => {
      const entry = dealEntry(typed)
      // Spares a call that saveForexDeal would refuse anyway, as it tests both figures again.
      if (entry.amount <= 0 || entry.rate <= 0) return 'Amount aur rate zaroori hain.'
      return refusalOf(await agencyCalls(shop).saveForexDeal(entry, target))
    },
  })
}

async function askToDelete(shop: ShopController, deal: CurrencyDeal): Promise<void> {
  const text = `${deal.type}: ${dealSummary(deal)} • ${deal.customer_name}`
  if (!(await confirmDelete({ title: 'Deal delete + ledger reverse?', text }))) return
  // Must come before the notice, because the deletion can be refused, for example for a purchase
  // whose units are already sold.
  accepted(await agencyCalls(shop).deleteForexDeal(deal.uid))
  notice('Deal delete — ledger reverse ho gaya.')
}

/**
 * Gives false instead of an action when the user lacks the right.
 */
export const deleteAction = (shop: ShopController, deal: CurrencyDeal): RowAction =>
  hasAgencyRight(shop, 'currency:d') && { label: 'Delete', icon: 'delete', run: () => askToDelete(shop, deal) }

/**
 * `as const` keeps each value a literal field name, so `deal[csvFields[header]]` below stays
 * typed.
 */
const csvFields = {
  Date: 'date',
  Type: 'type',
  Customer: 'customer_name',
  Phone: 'phone',
  Currency: 'currency',
  Amount: 'amount',
  Rate: 'rate',
  'Total PKR': 'total_pkr',
  'Cost Rate': 'cost_rate',
  Profit: 'profit',
  Supplier: 'supplier',
  Mode: 'pay_mode',
  Description: 'description',
} as const

const figures = ['Currency', 'Amount', 'Rate', 'Total PKR', 'Cost Rate', 'Profit'] as const

/** By file name. */
const csvColumns = {
  currency_deals: ['Date', 'Type', 'Customer', 'Phone', ...figures, 'Supplier', 'Mode', 'Description'],
  forex: ['Date', 'Type', ...figures, 'Customer', 'Supplier', 'Mode', 'Description'],
} as const

export function exportDeals(
  shop: ShopController,
  name: keyof typeof csvColumns,
  deals: readonly CurrencyDeal[],
): boolean {
  const seesCost = isCostVisible(shop)
  // Both columns go together, as profit reveals cost: 400 units sold at 76 with a profit of 200
  // must have cost 75.5.
  const headers = csvColumns[name].filter((header) => seesCost || (header !== 'Cost Rate' && header !== 'Profit'))
  return exportTourCsv(
    name,
    headers,
    deals.map((deal) => headers.map((header) => deal[csvFields[header]])),
  )
}
