/*
 * Lists the documents that still have money outstanding, with their total and a search. The open
 * documents are read from the books once they are loaded, the search narrows them, and the table
 * draws the first part of what was found. Tiles stay with the full set, so a search never changes
 * the outstanding total. The table row and the card get their buttons from the same
 * `documentActions`.
 */
import { useDeferredValue, useMemo, useState } from 'react'
import { sumOf } from '#core/formats/sumOf.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { formatListDate } from '../../access/dates.ts'
import { RowActions } from '../../access/listParts.tsx'
import { type OpenDocument, openDocuments, receivableFamilies } from '../../khata/receivable.ts'
import { documentActions } from './rowActions.ts'

/**
 * Limits the table only. The list is cut from its front, so those waiting longest remain, and a
 * note under the table sends the user to the search for the rest.
 */
const mostRows = 300
const searchHint = 'Customer, invoice, PNR…'

/** The documents that wait for money, the one that has waited longest first. */
export function ReceivablesView() {
  const { shop, docs } = useAgency()
  const [typed, setTyped] = useState('')
  // The field shows each key at once, while the filtering may lag behind it, which keeps typing
  // smooth on a long list.
  const text = useDeferredValue(typed)
  // Undefined until all receivable families are loaded; the tiles show "…" meanwhile, because a
  // sum of a part would look like a real total.
  const open = useFromBooks(() => (docs.loaded(...receivableFamilies) ? openDocuments(shop) : undefined))
  // An empty array passes the `&&`, so "nothing is owed" and "not read yet" stay apart.
  const found = useMemo(() => open && search(open, text), [open, text])
  // The empty table has two texts: with documents open the search has found nothing, with none
  // open there is nothing left to collect.
  return (
    <Stack>
      <SectionCard
        title="UNRECEIVED CASH & ACCOUNTS RECEIVABLE"
        subtitle="Track, monitor, and mark pending voucher post-entries as paid to update agency liquidity."
      >
        <Stack align="stretch">
          <Grid columns={[2, 2]}>
            <StatTile
              label="Aggregate Outstanding"
              valueTone="danger"
              value={open ? money(sumOf(open, (one) => one.outstanding)) : '…'}
            />
            <StatTile label="Total Active Invoices" value={open ? `${open.length} Items` : '…'} />
          </Grid>
          <Stack row>
            <Pill tone="warning">Pending collections engine</Pill>
          </Stack>
        </Stack>
      </SectionCard>
      <SectionTitle>PENDING COLLECTION STATEMENT</SectionTitle>
      <SearchField label={searchHint} value={typed} onChange={setTyped} />
      <DataTable<OpenDocument>
        label="Pending collections"
        surface
        minWidth={820}
        rowHeight={52}
        rows={found?.slice(0, mostRows)}
        rowKey={({ id }) => id}
        columns={columns(shop)}
        card={(due) => (
          <RecordCard
            title={due.name || '—'}
            subtitle={formatListDate(due.dateTime)}
            trailing={<Text size="lineTotal">{money(due.outstanding)}</Text>}
            figures={[{ label: 'Description', value: due.title }]}
            actions={<RowActions actions={documentActions(shop, due.document)} />}
          />
        )}
        empty={open?.length ? 'Kuch nahi mila.' : 'Mubarak ho — koi baqaya nahi! ✓'}
      />
      {found && found.length > mostRows && (
        <Text size="small" tone="muted">{`Pehle ${mostRows} dikh rahe hain; baqi search se milein ge.`}</Text>
      )}
    </Stack>
  )
}

/**
 * Only some kinds of document have a `pnr`, hence the cast. An empty one counts as missing too,
 * and the manual number takes its place.
 */
const referenceOf = ({ document }: OpenDocument) => (document as { pnr?: string }).pnr || document.manual_no

function search(open: readonly OpenDocument[], text: string): readonly OpenDocument[] {
  // Blank text, spaces included, gives back the very same array without looking at any document.
  if (!text.trim()) return open
  const matches = matchesSearch(text)
  // a ticket invoice has its PNRs in its lines
  const inLines = ({ document }: OpenDocument) => document.lines.flatMap(({ desc, detail }) => [desc, detail])
  // Name, title, reference and the texts of all lines are offered to the matcher together, so a
  // document can be found by a line that the table does not show.
  return open.filter((due) => matches(due.name, due.title, referenceOf(due), ...inLines(due)))
}

const columns = (shop: ShopController): Column<OpenDocument>[] => [
  { label: 'Date', width: 96, cell: ({ dateTime }) => formatListDate(dateTime) },
  {
    label: 'Party',
    flex: 2,
    // A document without a party name shows a dash, as on the card.
    cell: ({ name }) => <Text size="label">{name.toUpperCase() || '—'}</Text>,
  },
  {
    label: 'Description',
    flex: 3,
    cell: ({ title }) => <Text size="small">{title.toUpperCase()}</Text>,
  },
  { label: 'Mode', width: 80, cell: () => <Pill>Cash</Pill> },
  { label: 'Ref', width: 100, cell: (due) => referenceOf(due) || '—' },
  { label: 'Outstanding', width: 130, align: 'right', cell: ({ outstanding }) => money(outstanding) },
  {
    label: 'Actions',
    width: 104,
    align: 'right',
    cell: (due) => <RowActions actions={documentActions(shop, due.document)} />,
  },
]
