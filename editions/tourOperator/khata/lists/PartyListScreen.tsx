/*
 * Turns a route into a list of agents or customers with their balances, or into the khata of one
 * party, and opens a form or prints a statement when `sub` asks for it. One array of figures,
 * worked out after its record families are loaded, feeds the rows, the balance filters and the
 * summary tiles. The page actions get their rows handed back by the list page, so the export takes
 * those and not the whole array.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue, showsAsZero } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { money } from '#kit/formats/money.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { pickRecord } from '#kit/pickers/pickRecord.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { todayText } from '../../access/dates.ts'
import { openRowMenu } from '../../access/listParts.tsx'
import { findRecord, listAgencyRecords } from '../../access/record.ts'
import { isModuleOn, navigateTo, type Route } from '../../access/routes.ts'
import { exportTourCsv } from '../../papers/handOut.ts'
import { parties } from '../../parties/party.ts'
import { showPartyForm } from '../../parties/showPartyForm.tsx'
import { remainingPayable, suppliers } from '../../parties/supplier.ts'
import { PartyKhataPage } from '../PartyKhataPage.tsx'
import { statementFamilies } from '../partyStatement.ts'
import { offersReceipts, showPaySupplierDialog, showReceivePaymentDialog } from '../payments/paymentDialogs.tsx'
import { printPartyStatement } from '../statementPaper.tsx'
import { figureFamilies, type ListedType, listPartyFigures, type PartyFigures } from './partyFigures.ts'
import { openKhata, PartyCard, partyActions, partyColumns } from './partyRows.tsx'

const subtitles = {
  Agent: 'Sub-agents ka khata — har agent ka code, tickets, wasooli aur statement',
  Customer: 'Walk-in aur regular customers — khata, tickets aur wasooli',
}

/**
 * A positive balance is owed by the party and a negative one is owed to it, so -500 is tested as
 * `isDue(500)` for "Dena hai". The choices overlap: whoever is over a limit also has a positive
 * balance.
 */
const balances = [
  { value: '', label: 'Sab' },
  { value: 'due', label: 'Lena hai', keeps: ({ balance }: PartyFigures) => isDue(balance) },
  { value: 'credit', label: 'Dena hai', keeps: ({ balance }: PartyFigures) => isDue(-balance) },
  { value: 'clear', label: 'Hisab barabar', keeps: ({ balance }: PartyFigures) => showsAsZero(balance) },
  { value: 'over', label: 'Over limit', keeps: ({ isOverLimit }: PartyFigures) => isOverLimit },
]

/** The agents or the customers, and the khata of one of them. */
export function PartyListScreen({ module, sub, id }: Route) {
  const { shop, docs } = useAgency()
  const type = module === 'agents' ? 'Agent' : 'Customer'
  // Only a statement waits for its record families. Until they are loaded `sub` is held back as
  // undefined, or the paper could be printed with entries missing.
  const mayOpen = sub !== 'stmt' || docs.loaded(...statementFamilies)
  useOpenedRecord(mayOpen ? sub : undefined, () => {
    const party = findRecord(shop, parties, id)
    // This stands before the checks on `party`, because a new party has no record to find. For
    // edit and stmt, an id without a record opens nothing.
    if (sub === 'new') return showPartyForm(shop, type)
    if (party && sub === 'edit') return showPartyForm(shop, type, party)
    return party && sub === 'stmt' && printPartyStatement(shop, party.uid)
  })
  // With "new" the list stays even if the route carries an id; with edit or stmt the id leads to
  // the khata page.
  return id && sub !== 'new' ? <PartyKhataPage clientId={id} /> : <PartyList type={type} />
}

function PartyList({ type }: { type: ListedType }) {
  const { shop, docs, can } = useAgency()
  // Undefined means that the figures are still loading, which the heading shows as "…" and the
  // tiles as zeros; an empty array means that there are no such parties. The day is cut to its
  // month, "2025-01-10" to "2025-01", to be compared with the start of `created_at`.
  const all = useFromBooks(
    () => (docs.loaded(...figureFamilies) ? listPartyFigures(shop, type, todayText().slice(0, 7)) : undefined),
    type,
  )
  return (
    <ListPage<PartyFigures>
      title={`${type}s`}
      subtitle={() => subtitles[type]}
      rows={all}
      rowKey={({ party }) => party.uid}
      search={{
        hint: `${type} name, code, city, mobile…`,
        texts: ({ party }) => [party.name, party.code, party.contact, [party.city]],
      }}
      filters={[{ label: 'Balance', choices: balances }]}
      figures={() => <Figures type={type} all={all ?? []} />}
      actions={(found) => listActions(shop, type, found)}
      add={can('tickets:e') ? { label: `Add ${type}`, icon: 'add', run: () => showPartyForm(shop, type) } : undefined}
      columns={partyColumns(shop, type)}
      minWidth={960}
      rowHeight={56}
      card={(row) => <PartyCard shop={shop} row={row} />}
      onOpen={({ party }) => openKhata(party)}
      onMore={(row) => openRowMenu(row.party.name, partyActions(shop, row))}
      empty={{
        icon: type === 'Agent' ? 'agents' : 'customers',
        title: `Abhi koi ${type} nahi.`,
        text: `"Add ${type}" dabayein.`,
      }}
    >
      <SectionTitle>{`All ${type}s (${all?.length ?? '…'})`}</SectionTitle>
    </ListPage>
  )
}

/**
 * Adds up the whole type, whatever is searched or filtered. Receivable sums `owes`, which is never
 * below 0: with one party owing 900 and another in credit by 300 it shows 900, not 600.
 */
function Figures({ type, all }: { type: ListedType; all: readonly PartyFigures[] }) {
  const over = all.filter(({ isOverLimit }) => isOverLimit)
  const named = over.slice(0, 2).map(({ party }) => party.name)
  return (
    <Grid>
      <StatTile
        form="badge"
        icon="parties"
        label={`Total ${type}s`}
        value={all.length}
        sub={`${all.filter(({ isActive }) => isActive).length} active this month`}
      />
      <StatTile
        form="badge"
        icon="ticket"
        tone="info"
        label="Total Sale"
        value={money(sumOf(all, (row) => row.saleTotal))}
        sub={`${sumOf(all, (row) => row.ticketCount)} tickets`}
      />
      <StatTile
        form="badge"
        icon="pending"
        tone="danger"
        valueTone="danger"
        label="Receivable"
        value={money(sumOf(all, ({ owes }) => owes))}
        sub={`from ${type.toLowerCase()}s`}
      />
      <StatTile
        form="badge"
        icon="limit"
        tone="warning"
        label="Over Credit Limit"
        value={over.length}
        sub={named.join(', ') || 'sab limit mein'}
      />
    </Grid>
  )
}

function listActions(shop: ShopController, type: ListedType, found: readonly PartyFigures[]): PageAction[] {
  // An action that is not offered leaves false in its place, and the filter at the end takes these
  // out. Excel has no condition, so the result is never empty.
  const actions: (PageAction | false)[] = [
    offersReceipts(shop) && {
      label: 'Receive Payment',
      icon: 'money_in',
      run: () => showReceivePaymentDialog(shop),
    },
    type === 'Customer' &&
      isModuleOn(shop, 'clients') && {
        label: 'All Clients (Groups / Vouchers)',
        icon: 'groups',
        run: () => navigateTo('clients'),
      },
    type === 'Agent' &&
      hasAgencyRight(shop, 'tickets:e') && {
        label: 'Suppliers',
        icon: 'suppliers',
        run: () => chooseSupplierToPay(shop),
      },
    { label: 'Excel', icon: 'excel', run: () => exportParties(type, found) },
  ]
  return actions.filter((action) => action !== false)
}

/**
 * The payment dialog opens only after a supplier was picked; without one nothing happens. Each row
 * shows what is still payable, so the amount is seen before the choice.
 */
async function chooseSupplierToPay(shop: ShopController): Promise<void> {
  const supplier = await pickRecord({
    title: 'Kis supplier ko payment?',
    hint: 'Supplier ka naam',
    none: 'Koi supplier nahi mila.',
    records: listAgencyRecords(shop, suppliers),
    recordKey: ({ uid }) => uid,
    texts: ({ name, company, city, contact }) => [name, contact, [company, city]],
    row: ({ uid, name, company, city, contact }) => (
      <>
        <TwoLineText title={name} sub={dotted(company, city, contact)} />
        <Text size="lineTotal" tone="danger">
          {money(remainingPayable(shop, uid))}
        </Text>
      </>
    ),
  })
  if (supplier) await showPaySupplierDialog(shop, supplier)
}

/**
 * Cells and headings are matched by position, so both lists must change together. Amounts go out
 * as plain numbers, and a party in credit keeps its minus sign.
 */
const exportParties = (type: ListedType, rows: readonly PartyFigures[]) =>
  exportTourCsv(
    `${type}s`,
    ['Code', 'Name', 'City', 'Mobile', 'Tickets', 'Sale', 'Received', 'Balance', 'Credit Limit'],
    rows.map(({ party, ticketCount, saleTotal, received, balance, limit }) => [
      party.code,
      party.name,
      party.city,
      party.contact,
      ticketCount,
      saleTotal,
      received,
      balance,
      limit,
    ]),
  )
