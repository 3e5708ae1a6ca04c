import { accepted } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { accessOf, agencyCalls } from '../agency.ts'
import { openItemBuyForm, openPartyLedger, openPaymentForm, openTicketForm } from '../pages.tsx'
import { documentActions } from '../papers/shareMenu.ts'
import { statementDocument } from '../papers/statement.ts'
import { chooseAction, type RecordAction, tell } from '../shell/pageParts.tsx'
import { partyInUse } from './operations.ts'
import { type AgencyParty, isSupplier, partyTypes, type Side } from './party.ts'
import { showPartyForm } from './partyForm.tsx'

export function paymentActions(shop: ShopController, { uid: party }: AgencyParty): RecordAction[] {
  if (!accessOf(shop).can('payments')) return []
  return [
    {
      label: say('Receive payment', 'Payment wasool'),
      icon: 'money_in',
      run: () => openPaymentForm(shop, { dir: 'in', party }),
    },
    {
      label: say('Make payment', 'Payment ada'),
      icon: 'money_out',
      run: () => openPaymentForm(shop, { dir: 'out', party }),
    },
  ]
}

export function showPartyActions(
  shop: ShopController,
  party: AgencyParty,
  side: Side,
  isInLedger = false,
): Promise<void> {
  const { can } = accessOf(shop)
  const { uid } = party
  return chooseAction(party.name, [
    !isInLedger && {
      label: say('Open ledger', 'Khata kholein (ledger)'),
      icon: 'ledger',
      run: () => openPartyLedger(uid, side),
    },
    can('tickets') && {
      label: say('New ticket', 'Naya ticket'),
      icon: 'ticket',
      run: () => openTicketForm(shop, { party: uid }),
    },
    can('parties') &&
      isSupplier(party) && {
        label: say('+ Buy (item)', '+ Buy (saman)'),
        icon: 'purchase',
        run: () => openItemBuyForm(shop, { supplier: uid }),
      },
    ...paymentActions(shop, party),
    ...documentActions(shop, () => statementDocument(shop, uid, side)).map((action) => ({
      ...action,
      label: `Statement: ${action.label}`,
    })),
    can('parties') && { label: 'Edit', icon: 'edit', run: () => showPartyForm(shop, party.type, party) },
    can('delete') && { label: 'Delete', icon: 'delete', kind: 'danger', run: () => deleteParty(shop, party) },
  ])
}

async function deleteParty(shop: ShopController, { uid, name, type }: AgencyParty): Promise<void> {
  const problem = partyInUse(name, await agencyCalls(shop).partyEntries(uid), say)
  if (problem) return tell({ title: say('Cannot delete', 'Delete nahi ho sakta'), text: problem })
  const { label } = partyTypes[type]
  if (
    !(await confirmDelete({
      title: say(`Delete ${label}?`, `${label} delete karein?`),
      text: name,
    }))
  )
    return
  accepted(await agencyCalls(shop).deleteParty(uid))
  notice(say(`${name} deleted`, `${name} delete ho gaya`))
}
