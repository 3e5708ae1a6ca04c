import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { findRecord } from '../access/record.ts'
import { parties } from '../parties/party.ts'

/**
 * Asks before a bill is deleted that `received` was taken for, or below 0 a refund on which that was paid back. Answers
 * whether the money stays in its party's khata; nothing when the bill is to stay.
 */
export async function askToDeletePaid(
  shop: ShopController,
  title: string,
  partyId: string,
  received: number,
): Promise<boolean | undefined> {
  const [sum, isPaidBack] = [Math.abs(received), received < 0]
  const party = isDue(sum) ? findRecord(shop, parties, partyId) : undefined
  const isGone = !party && 'Yeh raqam bhi hisab se nikal jayegi.'
  const settled = `Is par ${money(sum)} ${isPaidBack ? 'wapas diye ja' : 'mil'} chuke hain.`
  const text = isDue(sum) ? [settled, isGone].filter(Boolean).join(' ') : undefined
  if (!party) return (await confirmDelete({ title, text })) ? false : undefined
  const chosen = await chooseOption({
    title,
    subtitle: text,
    asksForChoice: true,
    options: [
      isPaidBack
        ? { key: 'keep', label: 'Khate mein rakhein', detail: `${party.name} se lene hain`, icon: 'ledger' }
        : { key: 'keep', label: 'Advance rakhein', detail: `${party.name} ke khate mein jama rahenge`, icon: 'ledger' },
      {
        key: 'drop',
        label: 'Raqam bhi hatayein',
        detail: isPaidBack ? 'Cash / bank mein wapas aa jayenge' : 'Cash / bank se nikal jayenge',
        icon: 'money_out',
        danger: true,
      },
    ],
  })
  return chosen && chosen === 'keep'
}
