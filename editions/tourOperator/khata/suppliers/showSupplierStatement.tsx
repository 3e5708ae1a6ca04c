/*
 * Shows a supplier's purchases and payments as a running account, on screen, as a printed paper
 * and as a short WhatsApp text. statementRows merges both kinds of record and works out the
 * balance after each; the sheet lists its rows newest first, the paper prints them oldest first.
 * The totals do not come from those rows but from the supplier figures of the books, which the
 * tiles, the chat text and the paper share.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useFromBooks } from '../../access/agency.ts'
import { displayDate, todayText } from '../../access/dates.ts'
import { isAgencyFeatureOn } from '../../access/features.ts'
import { isCostVisible } from '../../access/Profit.tsx'
import { recordsWhere } from '../../access/record.ts'
import { navigateTo } from '../../access/routes.ts'
import { openTourWhatsApp, stemOf } from '../../papers/handOut.ts'
import { agencyDisplayName } from '../../papers/letterhead.ts'
import { PrintHeading, PrintNote, PrintPage } from '../../papers/PrintPage.tsx'
import { PrintTable } from '../../papers/PrintTable.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import {
  remainingPayable,
  type Supplier,
  supplierPaidTotal,
  supplierPayableTotal,
  supplierPayments,
  supplierPurchases,
} from '../../parties/supplier.ts'
import { tickets } from '../../travel/tickets/ticket.ts'
import { statementPurchases } from '../statementPurchases.ts'
import { PayableTiles } from './PayableTiles.tsx'

const withDetail = (text: string, detail: string) => (detail ? `${text} — ${detail}` : text)

/** A supplier's purchases and payments, the oldest first, each with what is owed after it. */
function statementRows(shop: ShopController, supplierId: string) {
  // Purchases and payments get one common shape, with 0 on the side they do not use, so that they
  // can be sorted and summed together. The cost right is passed on because it decides how
  // statementPurchases lists the purchases.
  const purchases = statementPurchases(shop, supplierId, isCostVisible(shop)).map((purchase) => ({
    id: purchase.uid,
    date: purchase.purchase_date,
    made: purchase.created_at,
    particulars: withDetail(`Purchase: ${purchase.package_title}`, purchase.details),
    payable: purchase.cost_amount,
    paid: 0,
  }))
  const payments = recordsWhere(shop, supplierPayments, 'supplier_id', supplierId).map((payment) => ({
    id: payment.uid,
    date: payment.payment_date,
    made: payment.created_at,
    particulars: withDetail(`Payment (${payment.mode || 'Cash'})`, payment.notes),
    payable: 0,
    paid: payment.amount_paid,
  }))
  // Carried from row to row by the map below, so the sort has to be finished first. A purchase of
  // 50,000 and then a payment of 20,000 give balances of 50,000 and 30,000.
  let balance = 0
  // Records come newest first, so both lists are turned round before sorting. The sort is stable:
  // rows with the same date and creation time keep this order, purchases ahead of payments. Both
  // reversals work on arrays newly made by map, not on the lists of the books.
  return [...purchases.reverse(), ...payments.reverse()]
    .sort((a, b) => a.date.localeCompare(b.date) || a.made.localeCompare(b.made))
    .map((row) => {
      balance += row.payable - row.paid
      return { ...row, balance }
    })
}

export async function showSupplierStatement(shop: ShopController, supplier: Supplier): Promise<void> {
  // The sheet gives true only through 'Full Ledger'. WhatsApp and Print do not call close, so the
  // statement stays open behind them.
  const wantsLedger = await openSheet<boolean>({
    title: 'SUPPLIER STATEMENT',
    subtitle: supplier.name,
    icon: 'suppliers',
    width: 720,
    content: () => <Statement supplierId={supplier.uid} />,
    foot: (close) => (
      <>
        <Button icon="ledger" label="Full Ledger" onPress={() => close(true)} />
        {isAgencyFeatureOn(shop, 't_wa') && (
          <Button
            kind="send"
            icon="whatsapp"
            label="WhatsApp"
            onPress={() => openTourWhatsApp(chatText(shop, supplier), supplier.contact)}
          />
        )}
        <Button
          kind="primary"
          icon="printer"
          label="Print / PDF"
          autoFocus
          onPress={() => printStatement(shop, supplier)}
        />
      </>
    ),
  })
  // Navigates after the sheet has closed, so that it does not lie over the khata page.
  if (wantsLedger) navigateTo('suppliers', 'view', supplier.uid)
}

function Statement({ supplierId }: { supplierId: string }) {
  // Undefined means still loading and shows an ellipsis, while an empty list shows the text for no
  // entries. Tickets are waited for too, since statementPurchases reads refunded ones. The rows
  // are reversed only after their balances have been worked out oldest first.
  const rows = useFromBooks((shop) =>
    shop.docs.loaded(supplierPurchases, supplierPayments, tickets)
      ? statementRows(shop, supplierId).reverse()
      : undefined,
  )
  return (
    <Stack>
      <PayableTiles supplierId={supplierId} labels={['TOTAL PAYABLE', 'PAID DISBURSED', 'REMAINING OWED']} />
      {!rows?.length && (
        <Text tone="muted" align="center">
          {rows ? 'Abhi koi purchase / payment nahi.' : '…'}
        </Text>
      )}
      <VirtualList rows={rows ?? []} rowKey={(row) => row.id} rowHeight={56} label="Supplier statement" focusable>
        {({ particulars, date, payable, paid }) => {
          // Only a payment has paid above 0; everything else counts as a purchase, a supplier
          // refund with its negative cost too. The sign below goes by what the row does to the
          // debt, so a payment of 20,000 and a refund of -3,000 both get a minus before the plain
          // amount.
          const [icon, tone] = paid > 0 ? (['money_out', 'success'] as const) : (['purchase', 'danger'] as const)
          return (
            <ListRow height={56}>
              <IconBadge icon={icon} tone={tone} />
              <TwoLineText wrapsSub title={particulars} sub={displayDate(date)} />
              <Text size="lineTotal" tone={tone}>
                {payable > paid ? '+' : '−'} {money(Math.abs(payable - paid))}
              </Text>
            </ListRow>
          )
        }}
      </VirtualList>
    </Stack>
  )
}

/**
 * Gives only the three totals and no rows, so it needs no call to statementRows.
 */
const chatText = (shop: ShopController, { uid, name }: Supplier) =>
  [
    `Assalam o Alaikum ${name},`,
    `${agencyDisplayName(shop)} — supplier statement (${displayDate(todayText())}).`,
    `Total Payable: ${money(supplierPayableTotal(shop, uid))}`,
    `Paid: ${money(supplierPaidTotal(shop, uid))}`,
    `Remaining Owed: ${money(remainingPayable(shop, uid))}`,
  ].join('\n')

function printStatement(shop: ShopController, { uid, name, company, sup_type, contact }: Supplier): Promise<void> {
  // Leaves the unused side of a row blank. The balance column does not use it, so a balance of 0
  // is still printed.
  const figure = (amount: number) => (amount ? amountText(amount) : '')
  // The order is that of the last three columns, as the total row spreads it in by position; the
  // closing heading takes the remaining amount from index 2.
  const totals = [supplierPayableTotal, supplierPaidTotal, remainingPayable].map((total) => total(shop, uid))
  return showTourShareSheet(shop, {
    title: `Statement — ${name}`,
    stem: `Supplier_${stemOf(name)}`,
    minHeight: 500,
    page: (
      <PrintPage title="Supplier Statement" logo={52}>
        <PrintHeading>{`SUPPLIER STATEMENT — ${name}${company && ` (${company})`}`}</PrintHeading>
        <PrintNote>
          {dotted(`Type: ${sup_type}`, contact && `Phone: ${contact}`, `Printed: ${displayDate(todayText())}`)}
        </PrintNote>
        <PrintTable
          headers={['Date', 'Particulars', 'Payable', 'Paid', 'Balance']}
          flex={[2, 6, 2, 2, 2]}
          right={[2, 3, 4]}
          rows={statementRows(shop, uid).map(({ date, particulars, payable, paid, balance }) => [
            displayDate(date),
            particulars,
            figure(payable),
            figure(paid),
            amountText(balance),
          ])}
          total={['', 'TOTAL', ...totals.map((total) => amountText(total))]}
        />
        <PrintHeading right>Remaining Owed: {money(totals[2])}</PrintHeading>
      </PrintPage>
    ),
  })
}
