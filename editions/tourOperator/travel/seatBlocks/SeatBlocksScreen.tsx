import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency, useFromBooks } from '../../access/agency.ts'
import { hasAgencyRight } from '../../access/agencyUser.ts'
import { formatListDate } from '../../access/dates.ts'
import { openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { Profit } from '../../access/Profit.tsx'
import { listAgencyRecords } from '../../access/record.ts'
import { deleteAction } from '../lineDocuments/documentActions.ts'
import { invoices, seatBlocks } from '../lineDocuments/documentFamilies.ts'
import { documentBuyTotal } from '../lineDocuments/lineDocument.ts'
import { spaced } from '../lineDocuments/rows.ts'
import { seatSales } from '../lineDocuments/seatSales.ts'
import type { SeatBlock } from './operations.ts'
import { showBlockDialog, showSeatSaleDialog } from './seatDialogs.tsx'

type SoldBlock = SeatBlock & ReturnType<typeof seatSales>

export function SeatBlocksScreen() {
  const { shop, can } = useAgency()
  const loaded = [useDocs(seatBlocks), useDocs(invoices)].every((list) => list.loaded)
  const blocks = useFromBooks((shop) =>
    listAgencyRecords(shop, seatBlocks).map((block) => ({ ...block, ...seatSales(shop, block.uid) })),
  )
  const unlock = useMdPasswordAction()
  return (
    <ListPage<SoldBlock>
      title="PNR / Seat Blocks"
      rows={loaded ? blocks : undefined}
      rowKey={({ uid }) => uid}
      search={{
        hint: 'Search block, PNR, sector…',
        texts: (block) => [block.doc_no, block.pnr, [block.airline, block.flight, block.sector]],
      }}
      actions={() => (unlock ? [unlock] : [])}
      add={can('pnrblocks:c') ? { label: 'New Block', icon: 'add', run: () => showBlockDialog(shop) } : undefined}
      figures={(found) => (
        <Grid>
          <StatTile form="badge" icon="flights" label="Blocks" value={found.length} sub="group PNRs" />
          <StatTile
            form="badge"
            icon="seats"
            label="Seats"
            value={sumOf(found, ({ seats }) => seats)}
            sub={`sold ${sumOf(found, ({ sold }) => sold)}`}
          />
          <StatTile
            form="badge"
            icon="money_out"
            tone="warning"
            label="Block Cost"
            value={<Profit>{money(sumOf(found, documentBuyTotal))}</Profit>}
            sub="supplier payable"
          />
          <StatTile
            form="badge"
            icon="money_in"
            tone="success"
            label="Seat Sales"
            value={money(sumOf(found, ({ sales }) => sales))}
            sub="ticket invoices"
          />
        </Grid>
      )}
      minWidth={980}
      rowHeight={56}
      columns={[
        { label: 'Block / PNR', width: 104, cell: (block) => <TwoLineText title={block.doc_no} sub={block.pnr} /> },
        {
          label: 'Flight',
          flex: 2,
          cell: (block) => <TwoLineText title={spaced(block.airline, block.flight)} sub={block.sector} />,
        },
        { label: 'Travel Date', width: 96, cell: (block) => formatListDate(block.travel_date) },
        ...figureColumns,
        {
          label: 'Actions',
          width: 130,
          align: 'right',
          cell: (block) => <RowActions actions={actionsOf(shop, block)} />,
        },
      ]}
      card={(block) => (
        <RecordCard
          title={dotted(block.doc_no, block.pnr)}
          subtitle={dotted(spaced(block.airline, block.flight), block.sector, formatListDate(block.travel_date))}
          figures={figureColumns.map(({ label, cell }) => ({ label, value: cell(block, 0) }))}
          actions={<RowActions actions={actionsOf(shop, block)} />}
        />
      )}
      onOpen={(block) => openRowMenu(block.doc_no, actionsOf(shop, block))}
      onMore={(block) => openRowMenu(block.doc_no, actionsOf(shop, block))}
      empty={{ icon: 'seats', title: 'Koi seat block nahi.' }}
    />
  )
}

const figureColumns: Column<SoldBlock>[] = [
  {
    label: 'Seats Sold',
    width: 90,
    cell: ({ sold, seats }) => (
      <Stack gap={4} grow>
        <Text size="name">{`${sold} / ${seats}`}</Text>
        <ProgressBar label="Seats sold" part={seats > 0 ? sold / seats : 0} />
      </Stack>
    ),
  },
  {
    label: 'Block Cost',
    width: 124,
    align: 'right',
    cell: (block) => <Profit>{money(documentBuyTotal(block))}</Profit>,
  },
  { label: 'Seat Sales', width: 124, align: 'right', cell: ({ sales }) => money(sales) },
  {
    label: 'Profit',
    width: 124,
    align: 'right',
    cell: (block) => <Profit>{money(block.sales - documentBuyTotal(block))}</Profit>,
  },
]

const actionsOf = (shop: ShopController, block: SoldBlock): RowAction[] => [
  block.sold < block.seats &&
    hasAgencyRight(shop, 'pnrblocks:c', 'invoices:c') && {
      label: 'Sell Seat',
      icon: 'ticket',
      kind: 'primary',
      run: () => showSeatSaleDialog(shop, block),
    },
  hasAgencyRight(shop, 'pnrblocks:e') && { label: 'Edit', icon: 'edit', run: () => showBlockDialog(shop, block) },
  deleteAction(shop, block, 'Block delete? (seat invoices alag rahengi)'),
]
