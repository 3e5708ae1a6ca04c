import type { ReactNode } from 'react'
import { amountText } from '#core/formats/numberText.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Column } from '#kit/data/DataTable.tsx'
import { RecordCard } from '#kit/data/RecordCard.tsx'
import { money } from '#kit/formats/money.ts'
import type { PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { ListPage, type ListPageProps } from '#kit/shapes/ListPage.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useAgency } from '../../access/agency.ts'
import { formatListDate } from '../../access/dates.ts'
import { openRowMenu, type RowAction, RowActions } from '../../access/listParts.tsx'
import { useMdPasswordAction } from '../../access/mdPassword.tsx'
import { Profit, useCostVisible } from '../../access/Profit.tsx'
import { type Module, mayOpenRoute, navigateTo } from '../../access/routes.ts'
import { exportTourCsv } from '../../papers/handOut.ts'
import { buildDocumentRowActions } from './documentActions.ts'
import { billedName, documentDescription, documentSupplierName } from './documentTexts.ts'
import { documentBuyTotal, documentSellTotal, isPosted, type LineDocument, profitOf } from './lineDocument.ts'
import { PaymentStatus } from './PaymentStatus.tsx'
import { printLineDocument } from './printLineDocument.tsx'
import { labelled } from './rows.ts'

/** A column of an export: its heading, its cell, and whether it tells the cost. */
export type CsvColumn<D> = readonly [heading: string, cell: (document: D) => string | number, isCost?: boolean]

/** The buying, selling and profit columns of an export. */
export const amountColumns = (buy: string, sell: string, profit: string): CsvColumn<LineDocument>[] => [
  [buy, documentBuyTotal, true],
  [sell, documentSellTotal],
  [profit, profitOf, true],
]

interface Props<D>
  extends Pick<
    ListPageProps<D>,
    | 'title'
    | 'foot'
    | 'rows'
    | 'loadingOlder'
    | 'search'
    | 'filters'
    | 'period'
    | 'pageSize'
    | 'cap'
    | 'empty'
    | 'selected'
    | 'children'
  > {
  module: Module
  /** undefined where the form stands beside the list */
  add: { label: string; sub: string } | undefined
  /** between the customer and the amounts */
  columns: readonly Column<D>[]
  /** labels of the sums, each with its caption, in the order of their tiles */
  sums: Record<'buy' | 'sell' | 'profit', readonly [string, string?]>
  /** a tile before the sums */
  count?: (found: readonly D[]) => readonly [label: string, value: number, caption: string]
  csv?: { name: string; columns: readonly CsvColumn<D>[] }
}

/** Nothing where he is the one who is billed. */
const passengerOf = (shop: ShopController, document: LineDocument) =>
  document.lead_pax === billedName(shop, document) ? '' : document.lead_pax

/** The list of a kind of line documents. Opening a row shows its invoice. */
export function DocumentList<D extends LineDocument>({ module, add, columns, sums, count, csv, ...list }: Props<D>) {
  const { shop } = useAgency()
  const seesCost = useCostVisible()
  const unlock = useMdPasswordAction()
  const view = (document: D) => printLineDocument(shop, document)
  const actionsOf = (document: D): RowAction[] => [
    { label: 'View', icon: 'eye', run: () => view(document) },
    ...buildDocumentRowActions(shop, document, module),
  ]
  const exportOf = (found: readonly D[]): PageAction[] => {
    if (!csv) return []
    const shown = csv.columns.filter(([, , isCost]) => seesCost || !isCost)
    const run = () =>
      exportTourCsv(
        csv.name,
        shown.map(([heading]) => heading),
        found.map((document) => shown.map(([, cell]) => cell(document))),
      )
    return [{ label: 'Export', icon: 'download', run }]
  }
  return (
    <ListPage<D>
      {...list}
      loadsMore
      rowKey={({ uid }) => uid}
      add={
        add && mayOpenRoute(shop, module, add.sub)
          ? { label: add.label, icon: 'add', run: () => navigateTo(module, add.sub) }
          : undefined
      }
      actions={(found) => [...exportOf(found), ...(unlock ? [unlock] : [])]}
      figures={(found) => <Sums posted={found.filter(isPosted)} sums={sums} count={count?.(found)} isTight={!add} />}
      minWidth={1000}
      rowHeight={68}
      columns={[
        {
          label: 'Voucher',
          width: 140,
          cell: (document) => (
            <TwoLineText
              wrapsSub
              title={document.doc_no}
              sub={dotted(formatListDate(document.date), labelled('M#', document.manual_no), document.created_by)}
            />
          ),
          sortBy: ({ date }) => date,
        },
        {
          label: 'Customer',
          flex: 2,
          cell: (document) => (
            <TwoLineText
              wrapsSub
              title={billedName(shop, document)}
              sub={dotted(passengerOf(shop, document), document.lead_phone)}
            />
          ),
        },
        ...columns,
        {
          label: 'Selling',
          width: 140,
          align: 'right',
          cell: (document) => <Amounts document={document} profit={sums.profit[0]} />,
          sortBy: documentSellTotal,
        },
        { label: 'Status', width: 104, cell: (document) => <Status document={document} /> },
        {
          label: 'Actions',
          width: 226,
          align: 'right',
          cell: (document) => <RowActions actions={actionsOf(document)} />,
        },
      ]}
      card={(document) => (
        <RecordCard
          title={`${document.doc_no} • ${billedName(shop, document)}`}
          subtitle={
            <Text size="label" twoLines>
              {dotted(formatListDate(document.date), passengerOf(shop, document), documentDescription(shop, document))}
            </Text>
          }
          trailing={<Status document={document} />}
          figures={[
            { label: 'Supplier', value: documentSupplierName(shop, document) || '—' },
            { label: 'Buying', value: <Profit>{amountText(documentBuyTotal(document))}</Profit> },
            { label: 'Selling', value: amountText(documentSellTotal(document)) },
            { label: sums.profit[0], value: <Profit>{amountText(profitOf(document))}</Profit> },
          ]}
          actions={<RowActions actions={actionsOf(document)} />}
        />
      )}
      onOpen={view}
      onMore={(document) => openRowMenu(document.doc_no, actionsOf(document))}
    />
  )
}

function Sums({
  posted,
  sums,
  count,
  isTight,
}: Pick<Props<never>, 'sums'> & {
  posted: readonly LineDocument[]
  count?: readonly [string, number, string]
  isTight: boolean
}) {
  const profit = sumOf(posted, profitOf)
  const tile = ([label, sub]: readonly [string, string?], value: ReactNode) => ({
    form: isTight ? ('compact' as const) : ('badge' as const),
    label,
    sub,
    value,
  })
  const tiles = {
    buy: (
      <StatTile
        key="buy"
        icon="money_out"
        tone="warning"
        {...tile(sums.buy, <Profit>{money(sumOf(posted, documentBuyTotal))}</Profit>)}
      />
    ),
    sell: (
      <StatTile key="sell" icon="money_in" tone="info" {...tile(sums.sell, money(sumOf(posted, documentSellTotal)))} />
    ),
    profit: (
      <StatTile
        key="profit"
        icon="profit"
        tone="success"
        valueTone={useCostVisible() && profit < 0 ? 'danger' : 'success'}
        {...tile(sums.profit, <Profit>{money(profit)}</Profit>)}
      />
    ),
  }
  return (
    <Grid columns={[2, count ? 4 : 3]}>
      {count && <StatTile icon="invoice" {...tile([count[0], count[2]], count[1])} />}
      {(Object.keys(sums) as (keyof typeof sums)[]).map((sum) => tiles[sum])}
    </Grid>
  )
}

function Amounts({ document, profit }: { document: LineDocument; profit: string }) {
  const gain = profitOf(document)
  return (
    <Stack gap={0} align="flex-end">
      <Text size="name">{money(documentSellTotal(document))}</Text>
      {useCostVisible() && (
        <>
          <Text size="label">{`Buying ${amountText(documentBuyTotal(document))}`}</Text>
          <Text
            size="label"
            tone={signTone(gain)}
          >{`${gain < 0 ? 'Loss' : profit} ${amountText(Math.abs(gain))}`}</Text>
        </>
      )}
    </Stack>
  )
}

function Status({ document }: { document: LineDocument }) {
  return (
    <Stack gap={4} align="flex-start">
      {document.status && <Pill tone={document.status === 'Cancelled' ? 'danger' : 'info'}>{document.status}</Pill>}
      <PaymentStatus document={document} />
    </Stack>
  )
}

/** A filter on a key that holds one of the choices. */
export const choiceFilter = <D,>(
  label: string,
  all: string,
  key: keyof D,
  choices: readonly string[],
): ListFilter<D> => ({
  label,
  choices: [
    { value: '', label: all },
    ...choices.map((value) => ({ value, label: value, keeps: (document: D) => document[key] === value })),
  ],
})
