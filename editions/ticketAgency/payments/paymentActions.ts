import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { money } from '#kit/formats/money.ts'
import { say } from '#kit/texts/say.ts'
import { accessOf } from '../agency.ts'
import { ledgerOf } from '../ledger/AgencyLedger.ts'
import { openPartyLedger, openPaymentForm } from '../pages.tsx'
import { paymentDocument } from '../papers/moneyDocuments.ts'
import { documentActions } from '../papers/shareMenu.ts'
import { moveToBin } from '../recycleBin/moveToBin.ts'
import { chooseAction } from '../shell/pageParts.tsx'
import type { AgencyPayment, Direction } from './payment.ts'

export const directionChoices = (): Choice<Direction>[] => [
  { value: 'in', label: say('Payment In (received)', 'Payment In (mili)') },
  { value: 'out', label: say('Payment Out (paid)', 'Payment Out (di)') },
]

export function showPaymentActions(shop: ShopController, payment: AgencyPayment): Promise<void> {
  const { can } = accessOf(shop)
  const title = dotted(ledgerOf(shop).partyName(payment.party), money(payment.amount))
  const remove = () => moveToBin(shop, { kind: 'payment', uid: payment.uid, what: title })
  return chooseAction(title, [
    ...documentActions(shop, () => paymentDocument(shop, payment)),
    { label: say('Party ledger', 'Party ka khata'), icon: 'ledger', run: () => openPartyLedger(payment.party) },
    can('edit') && { label: 'Edit', icon: 'edit', run: () => openPaymentForm(shop, { edit: payment }) },
    can('delete') && { label: 'Delete', icon: 'delete', kind: 'danger', run: remove },
  ])
}
