/*
 * Supplies the table columns, the small-screen style card and the actions for one row of party
 * figures. Table and card both take their actions from `partyActions`, so a right or a condition
 * changed there holds for both. The amounts arrive already worked out in `PartyFigures`; here they
 * are only formatted, sorted and coloured.
 */
import { accepted } from '#core/database/refusal.ts'
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { type RowAction, RowActions } from '../../access/listParts.tsx'
import { findRecord } from '../../access/record.ts'
import { navigateTo } from '../../access/routes.ts'
import type { Party } from '../../parties/party.ts'
import { showPartyForm } from '../../parties/showPartyForm.tsx'
import { suppliers } from '../../parties/supplier.ts'
import { listOfParty } from '../khataActions.ts'
import { offersReceipts, showReceivePaymentDialog } from '../payments/paymentDialogs.tsx'
import { printPartyStatement } from '../statementPaper.tsx'
import { PartyAvatar, PartyName } from './PartyName.tsx'
import type { ListedType, PartyFigures } from './partyFigures.ts'

export const openKhata = (party: Party): void => navigateTo(listOfParty(party), 'view', party.uid)

/**
 * The record is deleted only after a yes, and the answer of the call goes through `accepted`, as
 * the call can be refused. The question tells the user that old bills and payments stay in the
 * accounts.
 */
async function askToDelete(shop: ShopController, { uid, name }: Party): Promise<void> {
  const text = 'Is ke purane bills aur payments hisaab mein rahenge.'
  if (await confirmDelete({ title: `${name} delete karein?`, text }))
    accepted(await agencyCalls(shop).deleteClient(uid))
}

/**
 * Entries that do not apply are left in the list as false. Receiving is offered only while the
 * party owes something, so one in credit by 500 does not get it; editing and deleting each need a
 * right of their own.
 */
export const partyActions = (shop: ShopController, { party, balance }: PartyFigures): RowAction[] => [
  { label: 'Khata page kholein', icon: 'ledger', run: () => openKhata(party) },
  { label: 'Statement print', icon: 'printer', run: () => printPartyStatement(shop, party.uid) },
  isDue(balance) &&
    offersReceipts(shop) && {
      label: 'Receive (RV)',
      icon: 'money_in',
      run: () => showReceivePaymentDialog(shop, party.uid),
    },
  hasAgencyRight(shop, 'tickets:e') && {
    label: 'Edit',
    icon: 'edit',
    run: () => showPartyForm(shop, party.party_type, party),
  },
  hasAgencyRight(shop, 'tickets:d') && { label: 'Delete', icon: 'delete', run: () => askToDelete(shop, party) },
]

const overLimit = <Pill tone="danger">Over limit</Pill>

/**
 * The pill takes the place of the limit, so the limit's amount is not shown for a party that is
 * over it. A limit of 0 reads as "No limit".
 */
const Balance = ({ row: { balance, limit, isOverLimit } }: { row: PartyFigures }) => (
  <Stack gap={0} align="end">
    <Text size="name" tone={isDue(balance) ? 'danger' : 'ink'}>
      {amountText(balance)}
    </Text>
    {isOverLimit ? (
      overLimit
    ) : (
      <Text size="small" tone="muted">
        {limit > 0 ? `Limit ${amountText(limit)}` : 'No limit'}
      </Text>
    )}
  </Stack>
)

/**
 * The type only names the first column; which parties are listed was settled when the figures were
 * made.
 */
export function partyColumns(shop: ShopController, type: ListedType): Column<PartyFigures>[] {
  const figure = (
    label: string,
    key: 'ticketCount' | 'saleTotal' | 'received',
    width: number,
  ): Column<PartyFigures> => ({
    label,
    width,
    align: 'right',
    cell: (row) => amountText(row[key]),
    // Sorting uses the number and not the shown text, since as text "1000" would come before
    // "900".
    sortBy: (row) => row[key],
  })
  // A filled `sup_link` is not enough for the supplier mark: the supplier's record must be found
  // as well.
  const name = ({ party }: PartyFigures) => (
    <PartyName
      record={party}
      isBoth={findRecord(shop, suppliers, party.sup_link) !== undefined}
      sub={dotted(party.party_type === 'Walk-in' && 'Walk-in', party.city, party.contact)}
    />
  )
  return [
    { label: type, cell: name, sortBy: ({ party }) => party.name },
    { label: 'Code', width: 78, cell: ({ party }) => party.code || '—', sortBy: ({ party }) => party.code },
    figure('Tickets', 'ticketCount', 70),
    figure('Sale', 'saleTotal', 100),
    figure('Received', 'received', 100),
    {
      label: 'Balance',
      width: 120,
      align: 'right',
      cell: (row) => <Balance row={row} />,
      sortBy: (row) => row.balance,
    },
    { label: 'Actions', width: 200, align: 'right', cell: (row) => <RowActions actions={partyActions(shop, row)} /> },
  ]
}

/**
 * Over the limit is marked in the corner here, and the balance stands as a plain figure without
 * the colour or limit that the table gives it.
 */
export const PartyCard = ({ shop, row }: { shop: ShopController; row: PartyFigures }) => (
  <RecordCard
    leading={<PartyAvatar record={row.party} />}
    title={row.party.name}
    subtitle={dotted(row.party.code, row.party.city)}
    trailing={row.isOverLimit && overLimit}
    figures={[
      { label: 'Tickets', value: row.ticketCount },
      { label: 'Sale', value: amountText(row.saleTotal) },
      { label: 'Received', value: amountText(row.received) },
      { label: 'Balance', value: amountText(row.balance) },
    ]}
    actions={<RowActions actions={partyActions(shop, row)} />}
  />
)
