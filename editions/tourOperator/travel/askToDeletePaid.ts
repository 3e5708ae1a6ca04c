import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { findRecord } from '../access/record.ts'
import { parties } from '../parties/party.ts'

/**
 * Asks before a bill is deleted that `received` was taken for. Answers whether that money stays with its party as an
 * advance; nothing when the bill is to stay.
 */
export async function askToDeletePaid(
  shop: ShopController,
  title: string,
  partyId: string,
  received: number,
): Promise<boolean | undefined> {
  const party = isDue(received) ? findRecord(shop, parties, partyId) : undefined
  const isGone = isDue(received) && !party && 'Yeh raqam bhi hisab se nikal jayegi.'
  const text = isDue(received)
    ? [`Is par ${money(received)} mil chuke hain.`, isGone].filter(Boolean).join(' ')
    : undefined
  if (!(await confirmDelete({ title, text }))) return undefined
  if (!party) return false
  const chosen = await chooseOption({
    title: `${money(received)} ka kya karein?`,
    options: [
      { key: 'keep', label: 'Advance rakhein', detail: `${party.name} ke khate mein jama rahenge`, icon: 'ledger' },
      {
        key: 'drop',
        label: 'Raqam bhi hatayein',
        detail: 'Cash / bank se nikal jayenge',
        icon: 'money_out',
        danger: true,
      },
    ],
  })
  return chosen && chosen === 'keep'
}
