/*
 * Lists the suppliers with their payable, paid and remaining amounts, and starts everything that
 * can be done with one. The route decides what shows: 'view' with an id replaces the list with
 * that supplier's khata, while other subs open a form, statement or payment dialog through
 * openByRoute. Table columns and cards share the same row actions and BalancePill, and what they
 * show of money is worked out from the books by supplier uid. A supplier may be linked to a client
 * party through cli_link, which changes his subtitle and what deleting him removes.
 */
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { showsAsZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { agencyCalls, useAgency } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { findRecord, recordsWhere } from '../../access/record.ts'
import { navigateTo, type Route } from '../../access/routes.ts'
import { parties } from '../../parties/party.ts'
import { detailLine } from '../../parties/pickerOptions.ts'
import { showSupplierForm, supplierCategories } from '../../parties/showSupplierForm.tsx'
import {
  remainingPayable,
  type Supplier,
  supplierPaidTotal,
  supplierPayableTotal,
  suppliers,
} from '../../parties/supplier.ts'
import { showBuyStockDialog } from '../../travel/inventory/showBuyStockDialog.tsx'
import { tickets } from '../../travel/tickets/ticket.ts'
import { PartyAvatar, PartyName } from '../lists/PartyName.tsx'
import { PartyKhataPage } from '../PartyKhataPage.tsx'
import { showSupplierPaymentDialog } from './showSupplierPaymentDialog.tsx'
import { showSupplierStatement } from './showSupplierStatement.tsx'

/**
 * The 'All' choice has no keeps test and so narrows nothing; the others keep the suppliers whose
 * sup_type is exactly that text.
 */
const categories = [
  { value: '', label: 'All' },
  ...supplierCategories.map((value) => ({
    value,
    label: value,
    keeps: ({ sup_type }: Supplier) => sup_type === value,
  })),
]

export function SuppliersScreen({ sub, id }: Route) {
  const { shop, docs, can } = useAgency()
  // Must stay above the return for 'view': React needs the same hooks in the same order on every
  // render, and the sub can change while the screen is mounted.
  useOpenedRecord(sub, () => openByRoute(shop, sub, id))
  if (sub === 'view' && id) return <PartyKhataPage supplierId={id} />
  const { rows } = docs.of(suppliers)
  return (
    <ListPage<Supplier>
      title="Suppliers & FAM"
      subtitle={() => 'Shirka, airline, transport — payable, adaigi aur statement'}
      rows={rows}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Search supplier name, company or phone…',
        texts: ({ name, company, contact }) => [name, contact, [company]],
      }}
      filters={[{ label: 'Category', choices: categories }]}
      figures={() => <Figures shop={shop} all={rows} />}
      add={can('suppliers:c') ? { label: 'Naya Supplier', icon: 'add', run: () => showSupplierForm(shop) } : undefined}
      columns={columns(shop)}
      minWidth={900}
      rowHeight={56}
      card={(supplier) => <SupplierCard shop={shop} supplier={supplier} />}
      onOpen={openKhata}
      onMore={(supplier) => openRowMenu(supplier.name, [...moreActions(shop, supplier), ...changes(shop, supplier)])}
      empty={{ icon: 'suppliers', title: 'Koi supplier nahi mila.', notFound: 'Koi supplier nahi mila.' }}
    />
  )
}

/**
 * Here 'new' is handled before the lookup because it has no stored supplier. For the rest an
 * unknown id opens nothing, and so does a sub that is not named here, such as 'view', which the
 * screen renders itself.
 */
function openByRoute(shop: ShopController, sub: string, id: string): unknown {
  if (sub === 'new') return showSupplierForm(shop)
  const supplier = findRecord(shop, suppliers, id)
  if (supplier && sub === 'edit') return showSupplierForm(shop, supplier)
  if (supplier && sub === 'statement') return showSupplierStatement(shop, supplier)
  return supplier && sub === 'pay' && showSupplierPaymentDialog(shop, supplier)
}

/**
 * The screen passes in its full list of rows, so these figures do not follow the search or the
 * category filter.
 */
function Figures({ shop, all }: { shop: ShopController; all: readonly Supplier[] }) {
  // Sums one figure over the suppliers before formatting it. Advances count against debts: 5,000
  // owed to one supplier and 2,000 paid ahead to another (-2,000) give a remaining total of 3,000.
  const total = (figure: typeof remainingPayable) => money(sumOf(all, ({ uid }) => figure(shop, uid)))
  const family = all.filter(({ sup_type }) => sup_type === 'FAM Supplier')
  return (
    <Grid>
      <StatTile
        form="badge"
        icon="suppliers"
        label="Total Suppliers"
        value={`${all.length} Accounts`}
        sub={`${family.length} FAM Suppliers`}
      />
      <StatTile
        form="badge"
        icon="purchase"
        tone="warning"
        label="Total Payable (Kul Dena)"
        value={total(supplierPayableTotal)}
        sub="Total bills / purchases"
      />
      <StatTile
        form="badge"
        icon="money_out"
        tone="success"
        label="Total Paid Disbursed"
        value={total(supplierPaidTotal)}
        sub="Payments made"
      />
      <StatTile
        form="highlighted"
        icon="pending"
        label="Remaining Payable"
        value={total(remainingPayable)}
        sub="Outstanding balance"
      />
    </Grid>
  )
}

const openKhata = ({ uid }: Supplier) => navigateTo('suppliers', 'view', uid)

/**
 * Gives the client record of a supplier who is also a client, and undefined for one who is not.
 */
const linkedParty = (shop: ShopController, { cli_link }: Supplier) => findRecord(shop, parties, cli_link)

/**
 * Someone who is client and supplier is deleted through his client id as a whole party, and the
 * question says so before he confirms. The balance is not checked here: removeSupplier refuses
 * while money is still open in the khata.
 */
async function askToDelete(shop: ShopController, supplier: Supplier): Promise<void> {
  const { uid, name } = supplier
  const party = linkedParty(shop, supplier)
  const title = party ? `${name} (agent + supplier) poori party delete karein?` : `${name} delete?`
  if (!(await confirmDelete({ title, text: 'Is ke purane bills aur payments hisaab mein rahenge.' }))) return
  const calls = agencyCalls(shop)
  accepted(await (party ? calls.deleteClient(party.uid) : calls.deleteSupplier(uid)))
}

/**
 * A missing right leaves false in the list, which RowAction allows, so callers can spread the
 * result without filtering it.
 */
const changes = (shop: ShopController, supplier: Supplier): RowAction[] => [
  hasAgencyRight(shop, 'suppliers:e') && { label: 'Edit', icon: 'edit', run: () => showSupplierForm(shop, supplier) },
  hasAgencyRight(shop, 'suppliers:d') && { label: 'Delete', icon: 'delete', run: () => askToDelete(shop, supplier) },
]

/**
 * Statement and Khata only read and are there for everyone; paying needs the supplier edit right
 * and buying stock the right to create inventory. Edit and Delete stay in changes, because
 * rowActions shows those directly and puts only this list behind 'More'.
 */
function moreActions(shop: ShopController, supplier: Supplier): RowAction[] {
  const mayEdit = hasAgencyRight(shop, 'suppliers:e')
  return [
    { label: 'Statement', icon: 'reports', run: () => showSupplierStatement(shop, supplier) },
    mayEdit && { label: 'Pay Supplier', icon: 'money_out', run: () => showSupplierPaymentDialog(shop, supplier) },
    { label: 'Khata', icon: 'ledger', run: () => openKhata(supplier) },
    hasAgencyRight(shop, 'inventory:c') && {
      label: '+ Buy (saman)',
      icon: 'purchase',
      run: () => showBuyStockDialog(shop, { supplierId: supplier.uid }),
    },
  ]
}

const rowActions = (shop: ShopController, supplier: Supplier): RowAction[] => [
  ...changes(shop, supplier),
  { label: 'More', icon: 'dots', run: () => openRowMenu(supplier.name, moreActions(shop, supplier)) },
]

/**
 * Remaining is what the agency still owes, so above 0 is Dena and below 0 means he was paid ahead.
 * Zero is tested with the display tolerance first, so that a fraction too small to show does not
 * colour the pill.
 */
function BalancePill({ remaining }: { remaining: number }) {
  if (showsAsZero(remaining)) return <Pill tone="success">Clear</Pill>
  return remaining > 0 ? <Pill tone="danger">Dena</Pill> : <Pill tone="info">Advance</Pill>
}

function columns(shop: ShopController): Column<Supplier>[] {
  // The cell shows formatted text but the column sorts by the number itself; sorted as text, 900
  // would come after 1,000.
  const amount = (label: string, figure: typeof remainingPayable): Column<Supplier> => ({
    label,
    width: 116,
    align: 'right',
    cell: ({ uid }) => money(figure(shop, uid)),
    sortBy: ({ uid }) => figure(shop, uid),
  })
  // For a linked supplier the subtitle takes the type and code of the client party. Where that
  // code is empty, the supplier's own number stands in.
  const name = (supplier: Supplier) => {
    const party = linkedParty(shop, supplier)
    const sub = detailLine(party?.party_type ?? 'Supplier', `#${(party ?? supplier).code || supplier.no}`)
    return <PartyName record={supplier} isBoth={party !== undefined} sub={sub} />
  }
  return [
    { label: 'Supplier', flex: 5, cell: name, sortBy: ({ name }) => name },
    {
      label: 'Category',
      flex: 3,
      cell: ({ sup_type, city, contact }) => <TwoLineText title={sup_type} sub={detailLine(city, contact)} />,
    },
    amount('Payable', supplierPayableTotal),
    amount('Paid', supplierPaidTotal),
    amount('Remaining', remainingPayable),
    { label: 'Status', width: 80, cell: ({ uid }) => <BalancePill remaining={remainingPayable(shop, uid)} /> },
    {
      label: 'Actions',
      width: 120,
      align: 'right',
      cell: (supplier) => <RowActions actions={rowActions(shop, supplier)} />,
    },
  ]
}

function SupplierCard({ shop, supplier }: { shop: ShopController; supplier: Supplier }) {
  const remaining = remainingPayable(shop, supplier.uid)
  // Until the tickets are loaded a count would read as a real 0, so the card shows an ellipsis
  // instead.
  const ticketCount = shop.docs.loaded(tickets) ? recordsWhere(shop, tickets, 'supplier_id', supplier.uid).length : '…'
  // On a card the khata gets a button of its own, ahead of the actions it shares with the table
  // row.
  const khata = { label: 'Khata', icon: 'ledger', run: () => openKhata(supplier) }
  return (
    <RecordCard
      leading={<PartyAvatar record={supplier} />}
      title={supplier.name}
      subtitle={detailLine(supplier.city, supplier.contact, linkedParty(shop, supplier) && '+ SUPPLIER')}
      trailing={<BalancePill remaining={remaining} />}
      figures={[
        { label: 'Tickets', value: ticketCount },
        { label: 'Balance', value: money(remaining) },
      ]}
      actions={<RowActions actions={[khata, ...rowActions(shop, supplier)]} />}
    />
  )
}
