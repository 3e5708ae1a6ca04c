/*
 * Opens the shared payment sheet in two forms, one to take a party's money and one to pay a
 * supplier, and passes what was typed on to the agency calls. Both draw a key and read the next
 * voucher number before the sheet opens: the key goes along with the payment, the number is only
 * shown. A receipt goes on after the sheet has closed: its voucher is looked up by the number that
 * was stored, then printed.
 */
import { systemSource } from '#core/database/source.ts'
import { seriesText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { halfRupee, isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import { notice } from '#kit/overlays/notice.ts'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { isAgencyFeatureOn } from '../../access/features.ts'
import { listAgencyRecords } from '../../access/record.ts'
import { receiptRights } from '../../access/rights.ts'
import { OptionPicker } from '../../parties/PartyPicker.tsx'
import { parties, partyReceipts } from '../../parties/party.ts'
import { detailLine } from '../../parties/pickerOptions.ts'
import { remainingPayable, type Supplier } from '../../parties/supplier.ts'
import { posReceipts } from '../../travel/counter/posSale.ts'
import { partyVoucher } from '../../travel/payments/cashVouchers.ts'
import { nextPaymentNo, nextReceiptNo } from '../../travel/payments/documentNumbers.ts'
import { openDues } from '../../travel/payments/openDues.ts'
import { openTourPaymentSheet } from '../../travel/payments/openTourPaymentSheet.tsx'
import { printCashVoucher } from '../../travel/payments/printCashVoucher.tsx'
import { ticketPayments } from '../../travel/tickets/ticket.ts'
import { receivableFamilies } from '../receivable.ts'

const nextVoucher = (prefix: string, number: number) => (
  <Text size="small" tone="muted">
    Next voucher: {seriesText(prefix, number)}
  </Text>
)

/**
 * Takes a party's money and shows its receipt voucher. Only a party that the dialog was opened for may pay more than it owes.
 */
export async function showReceivePaymentDialog(shop: ShopController, partyId = ''): Promise<void> {
  // Pending is summed from these records, so with some of them not yet read the list and the limit
  // on the amount would be wrong.
  if (!shop.docs.loaded(...receivableFamilies, ticketPayments, posReceipts, partyReceipts))
    return notice('Purana record abhi load ho raha hai…', true)
  // A party with open dues of 1,200 and 300 gets a pending of 1,500. The one given by partyId
  // stays in the list even at 0, so that an advance can be taken from it.
  const candidates = listAgencyRecords(shop, parties)
    .map((party) => ({ party, pending: sumOf(openDues(shop, party), ({ amount }) => amount) }))
    .filter(({ party, pending }) => isDue(pending) || party.uid === partyId)
  if (candidates.length === 0) return notice('Kisi agent / customer ka pending nahi hai.', true)
  const pendingOf = (id: string) => candidates.find(({ party }) => party.uid === id)?.pending ?? 0
  const options = candidates.map(({ party: { uid, name, code, city, contact }, pending }) => ({
    id: uid,
    name: code ? `${name} (${code})` : name,
    detail: detailLine(city, `Pending ${money(pending)}`),
    phone: contact,
  }))
  // Drawn once for each opening, so a second press on save sends the same key and
  // receivePartyPayment can tell it from a new payment.
  const [key, rv] = [systemSource.newUid(), nextReceiptNo(shop)]
  // The picker can change the party, so save overwrites this; the voucher is looked up with it
  // after the sheet has closed. The first candidate exists, as an empty list has returned above.
  let payer = partyId || candidates[0].party.uid
  const stored = await openTourPaymentSheet({
    title: 'Receive Payment — Receipt Voucher',
    subtitle: 'Raqam purane pending (opening, tickets, POS, hotel / visa bills) par khud lag jayegi',
    due: 0,
    more: { party: payer },
    texts: { save: 'Receive & Print RV' },
    firstFields: ({ values, set }) => (
      <OptionPicker
        label="Agent / Customer"
        autoFocus={!partyId}
        options={options}
        value={values.party}
        onChange={(party) => set({ party })}
      />
    ),
    amountHint: ({ party }) => pendingOf(party).toFixed(2),
    preview: () => nextVoucher('RV-', rv),
    // With 1,000 pending, 1,500 is refused if the dialog was opened without a party, but passes if
    // it was opened for this one: what the dues don't take is booked as an advance. halfRupee
    // leaves room for rounding.
    refuseAmount: (amount, { party }) => {
      if (!party) return 'Agent / customer select karein.'
      const isTooMuch = !partyId && amount > pendingOf(party) + halfRupee
      return isTooMuch ? `Pending sirf ${money(pendingOf(party))} hai.` : undefined
    },
    save: ({ party, amount, method, note, account }) => {
      payer = party
      return agencyCalls(shop).receivePartyPayment(party, { amount, mode: method, notes: note, account, key })
    },
  })
  // The stored number counts, not the previewed one, since receivePartyPayment draws its own when
  // it saves. Without a stored result, or a voucher found for it, nothing is printed.
  const voucher = stored && partyVoucher(shop, payer, stored.rv)
  if (voucher) await printCashVoucher(shop, voucher)
}

/** The short way to pay a supplier: today, from the account of the mode. */
export async function showPaySupplierDialog(shop: ShopController, { uid, name }: Supplier): Promise<void> {
  const payable = remainingPayable(shop, uid)
  const [key, pv] = [systemSource.newUid(), nextPaymentNo(shop)]
  await openTourPaymentSheet({
    title: 'Pay Supplier — Payment Voucher',
    subtitle: `${name} • Payable ${money(payable)}`,
    width: 500,
    due: payable,
    texts: { save: 'Pay & Save PV' },
    preview: () => nextVoucher('PV-', pv),
    save: ({ amount, method, note, account }) =>
      agencyCalls(shop).paySupplier(uid, { amount, mode: method, notes: note, account, key }),
  })
}

/** Whether the user at work gets the buttons that take a party's money. */
export const offersReceipts = (shop: ShopController): boolean =>
  isAgencyFeatureOn(shop, 'tk_payments') && hasAgencyRight(shop, ...receiptRights)
