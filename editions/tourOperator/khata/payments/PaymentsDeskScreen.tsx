/*
 * Shows the agency's cash vouchers as one searchable list with receipts and payments on separate
 * tabs, and prints or exports them. The vouchers are collected from five record families once
 * these are loaded, and the same full list feeds both the table and the tiles above it. Nothing is
 * saved here directly: a new receipt goes through the receive dialog, and the list is read from
 * the books.
 */
import { useMemo, useState } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Button } from '#kit/buttons/Button.tsx'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { formatListDate, todayText } from '../../access/dates.ts'
import { listAgencyRecords } from '../../access/record.ts'
import type { Route } from '../../access/routes.ts'
import { exportTourCsv } from '../../papers/handOut.ts'
import { partyReceipts } from '../../parties/party.ts'
import { supplierPayments } from '../../parties/supplier.ts'
import { posReceipts } from '../../travel/counter/posSale.ts'
import { againstLines, type CashVoucher, collectCashVouchers } from '../../travel/payments/cashVouchers.ts'
import { ticketPending } from '../../travel/payments/openDues.ts'
import { printCashVoucher } from '../../travel/payments/printCashVoucher.tsx'
import { ticketPayments, tickets } from '../../travel/tickets/ticket.ts'
import { receivableFamilies } from '../receivable.ts'
import { offersReceipts, showReceivePaymentDialog } from './paymentDialogs.tsx'

/**
 * Each voucher passes exactly one of the two filters. The values are also compared as plain text
 * for the empty message and the export's name, so a changed value must be changed there too.
 */
const tabs = [
  { value: 'RV', label: 'Receipts (RV)', keeps: (voucher: CashVoucher) => voucher.isReceipt },
  { value: 'PV', label: 'Payment Vouchers (PV)', keeps: (voucher: CashVoucher) => !voucher.isReceipt },
]

const whereFrom =
  'Agent / customer ki raqam "New Receipt" se — supplier ki payment Agents → Suppliers tab se. Refund credit note se.'

/** Every receipt and payment voucher of the agency. */
export function PaymentsDeskScreen({ sub }: Route) {
  const { shop, docs } = useAgency()
  // Follows the list's own filter through onChange, and starts on the first tab to agree with it.
  const [tab, setTab] = useState('RV')
  // All five families feed the vouchers. Until they are loaded the rows stay undefined, so that a
  // half-read list is not taken for an agency without vouchers.
  const isLoaded = docs.loaded(tickets, ticketPayments, posReceipts, partyReceipts, supplierPayments)
  const vouchers = useFromBooks(() => (isLoaded ? collectCashVouchers(shop) : undefined))
  // Keeping the element lets React skip the tiles when only the tab changes, as their sums do not
  // depend on it.
  const figures = useMemo(() => <Figures shop={shop} vouchers={vouchers ?? []} />, [shop, vouchers])
  const receive = () => showReceivePaymentDialog(shop)
  // A route whose sub is "receive" leads to the same dialog as the add button; for other routes
  // the hook gets undefined.
  useOpenedRecord(sub === 'receive' ? sub : undefined, receive)
  const none = tab === 'RV' ? 'Koi receipt nahi.' : 'Koi payment voucher nahi.'
  // The row key is the uid of the voucher's first record, so a voucher needs at least one record.
  // The export gets the rows the list hands over as found, not the full list.
  return (
    <ListPage<CashVoucher>
      title="Payments"
      subtitle={() => 'Receipt aur payment vouchers'}
      rows={vouchers}
      rowKey={(voucher) => voucher.records[0].uid}
      search={{ hint: 'Search voucher, party…', texts: ({ no, party, note }) => [no, party, [note]] }}
      filters={[{ label: 'Vouchers', choices: tabs, counted: true, onChange: setTab }]}
      figures={() => figures}
      actions={(found) => [{ label: 'Excel', icon: 'excel', run: () => exportVouchers(shop, tab, found) }]}
      add={offersReceipts(shop) ? { label: 'New Receipt (RV)', icon: 'add', run: receive } : undefined}
      columns={columns(shop)}
      minWidth={660}
      rowHeight={54}
      card={(voucher) => (
        <RecordCard
          title={voucher.party}
          subtitle={`${voucher.no} • ${formatListDate(voucher.date)} • ${voucher.mode || 'Cash'}`}
          trailing={<Text size="lineTotal">{money(voucher.amount)}</Text>}
        />
      )}
      onOpen={(voucher) => printCashVoucher(shop, voucher)}
      foot={() => (
        <Text size="small" tone="muted">
          {whereFrom}
        </Text>
      )}
      empty={{ icon: 'payments', title: none, notFound: none }}
    />
  )
}

function Figures({ shop, vouchers }: { shop: ShopController; vouchers: readonly CashVoucher[] }) {
  const today = todayText()
  // A function, so that the sum over the tickets is not run before the receivable families are
  // loaded; until then the tile shows "…". It adds up tickets alone, without opening balances or
  // counter sales.
  const pending = () => sumOf(listAgencyRecords(shop, tickets), (ticket) => ticketPending(shop, ticket))
  // The first seven characters are year and month: "2026-01-15" gives "2026-01". Today's receipts
  // are later picked out of this month's, which is enough since today is always in it.
  const ofMonth = vouchers.filter(({ date }) => date.startsWith(today.slice(0, 7)))
  const receipts = ofMonth.filter(({ isReceipt }) => isReceipt)
  const total = (some: CashVoucher[]) => money(sumOf(some, ({ amount }) => amount))
  return (
    <Grid>
      <StatTile
        form="badge"
        icon="money_in"
        tone="success"
        label="Receipts Today"
        sub="RV"
        value={total(receipts.filter(({ date }) => date.startsWith(today)))}
      />
      <StatTile
        form="badge"
        icon="calendar"
        tone="info"
        label="Receipts This Month"
        sub={`${receipts.length} vouchers`}
        value={total(receipts)}
      />
      <StatTile
        form="badge"
        icon="money_out"
        tone="danger"
        label="Payments This Month"
        sub="PV (refunds + suppliers)"
        value={total(ofMonth.filter(({ isReceipt }) => !isReceipt))}
      />
      <StatTile
        form="badge"
        icon="pending"
        tone="warning"
        label="Customer Pending"
        sub="All tickets"
        value={shop.docs.loaded(...receivableFamilies) ? money(pending()) : '…'}
      />
    </Grid>
  )
}

/**
 * Takes the shop because the "Against" text and the printing both need the books, which a voucher
 * does not carry.
 */
const columns = (shop: ShopController): Column<CashVoucher>[] => [
  {
    label: 'Voucher',
    width: 110,
    cell: ({ no, isReceipt }) => (
      <Text size="name" tone={isReceipt ? 'success' : 'danger'}>
        {no}
      </Text>
    ),
  },
  { label: 'Date', width: 100, cell: ({ date }) => formatListDate(date) },
  {
    label: 'Party',
    // A voucher over several records shows only their count, such as "3 tickets"; one with a
    // single record shows the first line of what it was paid against.
    cell: (voucher) => {
      const count = voucher.records.length
      return (
        <TwoLineText
          wrapsSub
          title={voucher.party}
          sub={count > 1 ? `${count} tickets` : againstLines(shop, voucher)[0]}
        />
      )
    },
  },
  { label: 'Mode', width: 140, cell: ({ mode }) => <Pill capitals>{mode || 'Cash'}</Pill> },
  {
    label: 'Amount',
    width: 120,
    align: 'right',
    // The cell is formatted text, so sorting goes by the number itself. As text, "9,000" would
    // come after "10,000".
    cell: ({ amount }) => amountText(amount),
    sortBy: ({ amount }) => amount,
  },
  {
    label: 'Print',
    width: 70,
    align: 'right',
    cell: (voucher) => (
      <Button
        size="small"
        kind="quiet"
        iconOnly
        icon="printer"
        label="Print voucher"
        onPress={() => printCashVoucher(shop, voucher)}
      />
    ),
  },
]

/**
 * The tab only chooses the file's name; the vouchers are expected to be filtered already.
 */
const exportVouchers = (shop: ShopController, tab: string, vouchers: readonly CashVoucher[]) =>
  exportTourCsv(
    tab === 'RV' ? 'Receipts' : 'Payment_Vouchers',
    ['Voucher', 'Date', 'Party', 'Against', 'Mode', 'Amount', 'By', 'Note'],
    vouchers.map((voucher) => {
      // The values must keep the order of the headings above. Unlike the table, the export has all
      // the "Against" lines, joined into one cell, and leaves an empty mode empty where the screen
      // says "Cash".
      const { no, date, party, mode, amount, by, note } = voucher
      return [no, date, party, againstLines(shop, voucher).join(' | '), mode, amount, by, note]
    }),
  )
