/*
 * Lists the batches that have expired or soon will, lets the user pick some across tabs, and
 * either returns them to their distributors or opens a sale with them. `expiryWatchList` is the
 * common source of the tabs, the selection and the report. The screen holds the selection as a set
 * of keys and finds the batches again on each render; the table, the claims card and the buttons
 * receive the result. A return goes through a confirmation and one call on the books, and the
 * selection is cleared only after that succeeds.
 */
import { type ReactNode, useMemo, useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { reportHead } from '#editions/shopTemplate/BooksStore.ts'
import { datedIn } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import type { Report } from '#kit/data/report.ts'
import { money } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { usualUnit } from '../counter/cart.ts'
import { openPharmacyCounter } from '../counter/openSale.tsx'
import { type PharmacyStore, pharmacyCalls } from '../kind.ts'
import { openMedicine } from '../medicines/MedicineDetail.tsx'
import { expiryTone } from '../medicines/MedicineTile.tsx'
import { stockText } from '../medicines/medicine.ts'
import { distributorName } from '../parties/dues.ts'
import { returnTotal } from '../returns/return.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { batchName } from './batches.ts'
import { expiryText } from './expiry.ts'
import { type ExpiringBatch, expiryWatchList, valueOfBatches } from './stock.ts'

type Batches = readonly ExpiringBatch[]

/**
 * Joins both ids, so equal batch keys under two medicines stay apart. The selection and the
 * table's rows use the same key.
 */
const keyOf = ({ medicine, batch }: ExpiringBatch) => `${medicine.uid}/${batch.key}`

/** The tabs, each with its batches. The later ones repeat those of the earlier ones, except the expired. */
function tabsOf(books: PharmacyStore) {
  const { expiryDays } = books.settings
  const list = expiryWatchList(books)
  // The set drops a repeated limit and the filter drops those beyond the setting, which also keeps
  // them rising: 90 gives 30, 60, 90; 60 gives 30, 60; 45 gives 30, 45.
  const limits = [...new Set([30, 60, expiryDays])].filter((limit) => limit <= expiryDays)
  // A batch with 0 days left is not yet expired and belongs to the day tabs. One with 20 days left
  // shows under 30, 60 and 90 alike, so the counts of the tabs must not be added up.
  return [
    { value: 'x', label: 'Expired', rows: list.filter(({ days }) => days < 0) },
    ...limits.map((limit) => ({
      value: `${limit}`,
      label: `${limit} din`,
      rows: list.filter(({ days }) => days >= 0 && days <= limit),
    })),
  ]
}

/**
 * Derived from the function, so a change to the tabs' shape reaches `ExpiryFigures` without a
 * second declaration.
 */
type Tab = ReturnType<typeof tabsOf>[number]

export function ExpiryScreen() {
  const books = usePharmacy()
  const isPhone = useIsPhone()
  const tabs = useMemo(() => tabsOf(books), [books])
  // The empty string matches no tab, which leaves the choice to the fallback below until the user
  // makes one.
  const [chosenTab, setTab] = useState('')
  // Keys are kept rather than batch objects, because the objects may be replaced when the books
  // change.
  const [keys, setKeys] = useState<ReadonlySet<string>>(new Set())
  // The user's tab wins, even when it is empty. Otherwise the first tab with rows is shown, and if
  // there is none, the last. The expired tab is always there, so `at(-1)` finds one.
  const tab = tabs.find(({ value }) => value === chosenTab) ?? tabs.find(({ rows }) => rows.length > 0) ?? tabs.at(-1)!
  const isPicked = (one: ExpiringBatch) => keys.has(keyOf(one))
  // Filters the whole watch list and not the open tab, so picks made in other tabs still count. A
  // key whose batch has left the list simply finds nothing.
  const picked = expiryWatchList(books).filter(isPicked)
  // Changes the given rows and leaves other picks alone. With a and b picked, switching b and c on
  // gives a, b, c; switching them off gives a. A new set is made each time, since React would not
  // notice a change inside the old one.
  const pick = (rows: Batches, isOn: boolean) => {
    const changed = new Set(rows.map(keyOf))
    setKeys(new Set(isOn ? [...keys, ...changed] : [...keys].filter((key) => !changed.has(key))))
  }
  // `every` is true for an empty list, so without the length test an empty tab would offer to
  // unselect all.
  const allPicked = tab.rows.length > 0 && tab.rows.every(isPicked)
  // Shared by the table's first column and the phone-style card, so both forms change the same
  // selection. The label is hidden but still names medicine and batch.
  const box = (one: ExpiringBatch) => (
    <Checkbox
      label={`${one.medicine.name} ${one.batch.text}`}
      hideLabel
      checked={isPicked(one)}
      onChange={(isOn) => pick([one], isOn)}
    />
  )
  // Created once and placed by width: at the bottom of the page on a phone, inside the claims card
  // otherwise.
  const buttons = <ExpiryButtons picked={picked} onReturned={() => setKeys(new Set())} />
  // The print and Excel actions both run this. It exports the full watch list, whatever tab is
  // open or batches are picked.
  const output = () => exportReport(books.shop, expiryReport(books), reportHead(books))
  return (
    <Page
      title={isPhone ? 'Expiry Alerts' : 'Expiry aur Returns'}
      subtitle={
        isPhone
          ? 'Expire hone se pehle wapas karein'
          : 'Expire hone se pehle distributor ko wapas karein — nuqsan se bachein'
      }
      actions={
        isPhone
          ? [{ label: 'Print / Excel', icon: 'printer', run: output }]
          : [
              { label: 'Print list', icon: 'printer', run: output },
              { label: 'Excel', icon: 'excel', run: output },
            ]
      }
      bottom={
        isPhone && (
          <Stack gap={8} grow>
            {picked.length > 0 && (
              <TwoLineText
                title={`${picked.length} select • ${money(valueOfBatches(picked))}`}
                sub="Distributor-wise return bill ban jayega (claim)"
              />
            )}
            {buttons}
          </Stack>
        )
      }
    >
      <Stack>
        <ExpiryFigures tabs={tabs} onTab={setTab} />
        <Panes shares={[5, 2]} stackBelow={860}>
          <Stack>
            <Stack row wrap align="center" justify="space-between" gap={8}>
              <Chips
                label="Muddat"
                choices={tabs.map(({ value, label, rows }) => ({ value, label, count: rows.length }))}
                value={tab.value}
                onChange={setTab}
              />
              <Button
                size="small"
                label={allPicked ? 'Sab hatayein' : 'Sab select'}
                disabled={tab.rows.length === 0}
                onPress={() => pick(tab.rows, !allPicked)}
              />
            </Stack>
            <ExpiryTable rows={tab.rows} box={box} onOpen={(one) => pick([one], !isPicked(one))} />
          </Stack>
          <div>
            <ClaimsCard picked={picked}>{!isPhone && buttons}</ClaimsCard>
          </div>
        </Panes>
      </Stack>
    </Page>
  )
}

function ExpiryFigures({ tabs, onTab }: { tabs: readonly Tab[]; onTab: (value: string) => void }) {
  const books = usePharmacy()
  const isPhone = useIsPhone()
  // Restricts the returns to those made to distributors in the current year; returns of any other
  // kind do not enter the tile.
  const claims = datedIn(books.returns.where('kind', 'dist'), periodRange('year'))
  // Expired, nearest limit and widest limit. With `expiryDays` at 30 the second and last tab are
  // the same object, which the set reduces to one tile; at 90 the tiles are expired, 30 and 90.
  const shown = [...new Set([tabs[0], tabs[1], tabs.at(-1)])].filter((tab) => !!tab)
  // Tone and wording go by position, so the expired tab must stay first. Returns have a loading
  // state of their own: until they are loaded the tile shows '…' rather than a misleading zero.
  // Its lower line sums only the settled claims.
  return (
    <Grid columns={[3, 4]} gap={10}>
      {shown.map(({ value, label, rows }, at) => (
        <StatTile
          key={value}
          form={isPhone ? 'compact' : 'badge'}
          icon="expiry"
          tone={(['danger', 'warning', 'kind'] as const)[at]}
          label={at === 0 ? (isPhone ? 'Expire ho gayi' : 'Expire ho chuki') : `${label} mein`}
          value={isPhone ? rows.length : `${rows.length} dawaiyan`}
          sub={dotted(
            money(valueOfBatches(rows)),
            at === 0 && !isPhone && books.settings.blockExpired && 'bechna band',
          )}
          onOpen={() => onTab(value)}
        />
      ))}
      {!isPhone && (
        <StatTile
          form="badge"
          icon="return"
          tone="success"
          label="Is saal wapas kiya"
          value={books.returns.loaded ? <Money amount={sumOf(claims, returnTotal)} /> : '…'}
          sub={
            books.returns.loaded &&
            `claim mila ${money(
              sumOf(
                claims.filter(({ settled }) => settled),
                returnTotal,
              ),
            )}`
          }
        />
      )}
    </Grid>
  )
}

interface TableProps {
  rows: Batches
  box: (row: ExpiringBatch) => ReactNode
  /**
   * Called when a row is opened; the screen uses it to toggle the pick, while the medicine's
   * details are reached through `onMore`.
   */
  onOpen: (row: ExpiringBatch) => void
}

function ExpiryTable({ rows, box, onOpen }: TableProps) {
  const books = usePharmacy()
  // Zero days shows as '0 din', in line with the tabs, which count a batch as expired only below
  // zero.
  const left = ({ days }: ExpiringBatch) => <Pill tone={expiryTone(days)}>{days < 0 ? 'Expired' : `${days} din`}</Pill>
  const columns: Column<ExpiringBatch>[] = [
    { label: 'Select', heading: ' ', width: 44, cell: box },
    {
      label: 'Dawai',
      flex: 2,
      cell: ({ medicine }) => <TwoLineText title={medicine.name} sub={dotted(medicine.formula, medicine.company)} />,
    },
    {
      label: 'Batch',
      flex: 1.1,
      cell: ({ batch }) => <TwoLineText title={batchName(batch)} sub={expiryText(batch.exp)} />,
    },
    { label: 'Baqi din', width: 92, cell: left },
    { label: 'Stock', flex: 1.5, cell: ({ medicine, batch }) => stockText(medicine, batch.stock) },
    { label: 'Distributor', flex: 1.2, cell: ({ batch }) => distributorName(books, batch.dist) || '—' },
    { label: 'Maal', align: 'right', cell: ({ value }) => <Money amount={value} /> },
  ]
  // The same facts as the columns in one block. A batch without a text loses its 'Batch' part
  // instead of showing an empty label.
  const card = (row: ExpiringBatch) => {
    const { medicine, batch, value } = row
    const detail = dotted(
      batch.text && `Batch ${batch.text}`,
      `Exp ${expiryText(batch.exp)}`,
      stockText(medicine, batch.stock),
      distributorName(books, batch.dist),
    )
    return (
      <Card space="small">
        <Stack row align="center" gap={8}>
          {box(row)}
          <TwoLineText title={medicine.name} sub={detail} wrapsSub />
          <Stack gap={4} align="end">
            {left(row)}
            <Text size="name">
              <Money amount={value} />
            </Text>
          </Stack>
        </Stack>
      </Card>
    )
  }
  return (
    <DataTable
      label="Batches"
      {...{ columns, rows, card, onOpen }}
      rowKey={keyOf}
      onMore={({ medicine }) => openMedicine(medicine.uid)}
      empty="Is muddat mein koi batch nahi"
      surface
    />
  )
}

function ClaimsCard({ picked, children }: { picked: Batches; children: ReactNode }) {
  const books = usePharmacy()
  // Groups by distributor uid, one line per claim to come. Batches without a distributor share one
  // group, whose text says that they just leave the stock, as no claim can be made for them.
  return (
    <SectionCard title="RETURN BILL (DISTRIBUTOR-WISE)" subtitle={`${picked.length} select`}>
      <Stack>
        <Text size="small" tone="muted">
          Har distributor ka alag claim banega. Stock se nikal jayega aur khate mein minus ho jayega.
        </Text>
        {picked.length === 0 && <Text size="small">List mein se batch select karein.</Text>}
        {[...Map.groupBy(picked, ({ batch }) => batch.dist)].map(([dist, group]) => (
          <Stack key={dist} row align="center" gap={8}>
            <TwoLineText
              title={distributorName(books, dist) || 'Distributor maloom nahi'}
              sub={`${group.length} dawai • ${dist ? 'return bill' : 'stock se nikle gi'}`}
            />
            <Text size="name">
              <Money amount={valueOfBatches(group)} />
            </Text>
          </Stack>
        ))}
        <KeyValueRow label="Kul" value={<Money amount={valueOfBatches(picked)} />} total />
        {children}
      </Stack>
    </SectionCard>
  )
}

function ExpiryButtons({ picked, onReturned }: { picked: Batches; onReturned: () => void }) {
  const books = usePharmacy()
  const disabled = picked.length === 0
  // `onReturned` runs only on `true`, so declining the confirmation keeps the selection for
  // another try.
  const giveBack = async () => (await returnBatches(books, picked)) && onReturned()
  return (
    <Panes stackBelow={300} gap={8}>
      <Button wide fits label="Discount par becho" disabled={disabled} onPress={() => sellOff(picked)} />
      <Button
        wide
        fits
        kind="primary"
        label={disabled ? 'Wapas karein' : `${picked.length} wapas karein`}
        disabled={disabled}
        onPress={giveBack}
      />
    </Panes>
  )
}

/** Opens a bill with the medicines whose batch is still good; the cashier gives the discount there. */
function sellOff(picked: Batches): void {
  // A set of medicines, so two picked batches of one medicine give a single bill line. The empty
  // array drops expired batches; one that expires today, with 0 days, still passes.
  const good = new Set(picked.flatMap(({ medicine, days }) => (days < 0 ? [] : medicine)))
  // With nothing but expired picks there is no line to sell, so a notice appears and no bill is
  // opened. Otherwise each medicine starts with one of its usual unit, not with the batch's stock,
  // and the line does not name the picked batch.
  if (good.size === 0) notice('Expired batch nahi becha jaye ga.', true)
  else
    openPharmacyCounter({
      lines: [...good].map((medicine) => ({ med: medicine.uid, unit: usualUnit(medicine), qty: 1 })),
    })
}

async function returnBatches(books: PharmacyStore, picked: Batches): Promise<boolean> {
  // Counts distinct distributors, not batches: picks from A, A, B and one without a distributor
  // give 2 claims here and 1 unknown below.
  const claims = new Set(picked.flatMap(({ batch }) => batch.dist || [])).size
  const unknown = picked.filter(({ batch }) => !batch.dist).length
  // A part that does not apply is `false` and is filtered out before joining. The total is always
  // stated.
  const lines = [
    claims > 0 && `${claims} distributor(s) ke return bill (claim) banenge.`,
    unknown > 0 && `${unknown} dawai ka distributor maloom nahi — woh stock se "expired" likh kar nikal di jaye gi.`,
    `Kul: ${money(valueOfBatches(picked))}`,
  ]
  if (!(await confirm({ title: 'Wapas karein?', text: lines.filter(Boolean).join('\n'), yes: 'Haan, wapas' })))
    return false
  // Sends just the ids of medicine and batch. Quantities and amounts are not passed on, so the
  // figures in the question above are for display.
  accepted(
    await pharmacyCalls(books).makeExpiryReturns(
      picked.map(({ medicine, batch }) => ({ med: medicine.uid, batch: batch.key })),
    ),
  )
  notice('Return bill ban gaye • stock se nikal gaya')
  return true
}

function expiryReport(books: PharmacyStore): Report {
  // The cells must stay in the order of the headers below, because the report refers to columns by
  // position.
  const rows = expiryWatchList(books).map(({ medicine, batch, days, value }) => [
    medicine.name,
    medicine.formula,
    batch.text,
    expiryText(batch.exp),
    days < 0 ? 'Expired' : days,
    stockText(medicine, batch.stock),
    distributorName(books, batch.dist),
    value,
  ])
  const headers = ['Dawai', 'Formula', 'Batch', 'Expiry', 'Baqi din', 'Stock', 'Distributor', 'Maal']
  // Positions count from 0: `amounts` marks column 7, 'Maal', and `right` marks column 4, 'Baqi
  // din', which holds a number or the word 'Expired'.
  return {
    title: 'Expiry List',
    subtitle: `${books.settings.expiryDays} din tak`,
    sections: [{ title: 'Expiry', headers, rows, amounts: [7], right: [4] }],
  }
}
