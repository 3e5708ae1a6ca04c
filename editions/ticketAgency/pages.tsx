/*
 * Each function here loads its screen with a dynamic import, so that screen's module is asked for
 * only when the page is opened, and then hands the element to openPage without waiting for its
 * result. The functions that take a shop call requirePermission before the import. They don't use
 * what it returns, so only a throw from it can keep the page from opening.
 */
import type { ShopController } from '#core/shop/ShopController.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { requirePermission } from './agency.ts'
import type { ItemBuyFormProps } from './expenses/ItemBuyForm.tsx'
import type { Side } from './parties/party.ts'
import type { PaymentFormProps } from './payments/PaymentFormScreen.tsx'
import type { TicketFormProps } from './tickets/TicketForm.tsx'

// The pages that open over one another. Each is opened only from here, which asks for its right and loads its code.

export async function openTicket(uid: string): Promise<void> {
  const { TicketViewScreen } = await import('./tickets/TicketViewScreen.tsx')
  void openPage(<TicketViewScreen uid={uid} />)
}

export async function openTicketForm(shop: ShopController, props: TicketFormProps = {}): Promise<void> {
  // The order of the tests decides the right: with both edit and reissue set, 'edit' is asked. A
  // reissue alone needs 'refund', and a plain new ticket needs 'tickets'.
  requirePermission(shop, props.edit ? 'edit' : props.reissue ? 'refund' : 'tickets')
  const { TicketForm } = await import('./tickets/TicketForm.tsx')
  void openPage(<TicketForm {...props} />)
}

export async function openRefund(shop: ShopController, uid: string, isVoid = false): Promise<void> {
  requirePermission(shop, 'refund')
  const { RefundScreen } = await import('./tickets/RefundScreen.tsx')
  void openPage(<RefundScreen uid={uid} isVoid={isVoid} />)
}

export async function openPaymentForm(shop: ShopController, props: PaymentFormProps): Promise<void> {
  // Changing a recorded payment needs a different right from entering a new one.
  requirePermission(shop, props.edit ? 'edit' : 'payments')
  const { PaymentFormScreen } = await import('./payments/PaymentFormScreen.tsx')
  void openPage(<PaymentFormScreen {...props} />)
}

export async function openItemBuyForm(shop: ShopController, props: ItemBuyFormProps = {}): Promise<void> {
  requirePermission(shop, props.edit ? 'edit' : 'parties')
  const { ItemBuyForm } = await import('./expenses/ItemBuyForm.tsx')
  void openPage(<ItemBuyForm {...props} />)
}

export async function openPartyLedger(partyId: string, side: Side = ''): Promise<void> {
  const { PartyLedgerScreen } = await import('./parties/PartyLedgerScreen.tsx')
  void openPage(<PartyLedgerScreen partyId={partyId} side={side} />)
}

export async function openRecycleBin(shop: ShopController): Promise<void> {
  requirePermission(shop, 'delete')
  const { RecycleBinScreen } = await import('./recycleBin/RecycleBinScreen.tsx')
  void openPage(<RecycleBinScreen />)
}
