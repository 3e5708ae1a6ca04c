import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { accessOf, agencyCalls } from '../agency.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { openPartyLedger, openPaymentForm } from '../pages.tsx'
import { paymentDocument } from '../papers/moneyDocuments.ts'
import { documentActions } from '../papers/shareMenu.ts'
import { chooseAction } from '../shell/pageParts.tsx'
import type { AgencyPayment, Direction } from './payment.ts'

export const directionChoices = (): Choice<Direction>[] => [
  { value: 'in', label: say('Payment In (received)', 'Payment In (mili)') },
  { value: 'out', label: say('Payment Out (paid)', 'Payment Out (di)') },
]

export function showPaymentActions(shop: ShopController, payment: AgencyPayment): Promise<void> {
  const { can } = accessOf(shop)
  const title = dotted(ledgerOf(shop).partyName(payment.party), money(payment.amount))
  async function remove() {
    const text = `${dotted(title, dateText(payment.date))}\n\n${say('It will stay recorded in the activity log.', 'Activity log mein record rahega.')}`
    if (await confirmDelete({ title: say('Delete payment?', 'Payment delete karein?'), text }))
      accepted(await agencyCalls(shop).softDeleteDoc('payment', payment.uid))
  }
  return chooseAction(title, [
    ...documentActions(shop, () => paymentDocument(shop, payment)),
    { label: say('Party ledger', 'Party ka khata'), icon: 'ledger', run: () => openPartyLedger(payment.party) },
    can('edit') && { label: 'Edit', icon: 'edit', run: () => openPaymentForm(shop, { edit: payment }) },
    can('delete') && { label: 'Delete', icon: 'delete', kind: 'danger', run: remove },
  ])
}
