/*
 * Shows one medicine in two sizes: a full page opened by id, and a shorter view beside the
 * medicines list. Both are put together from the same parts for stock, unit prices and batches, so
 * a change to one of these parts shows in both. The parts read the pharmacy's store themselves and
 * need just the medicine. Stock and prices are held in pieces and are turned into strips and boxes
 * on display.
 */
import { sumOf } from '#core/formats/sumOf.ts'
import { dotted } from '#core/formats/texts.ts'
import { periodBills } from '#editions/shopTemplate/dashboard/periodTotals.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { money, priceText } from '#kit/formats/money.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { linesOf } from '../counter/bill.ts'
import { sellMedicine } from '../counter/openSale.tsx'
import { distributorName } from '../parties/dues.ts'
import { openPurchaseForm } from '../purchases/openPurchase.tsx'
import { batchAllocator, batchName, countedExpiry, type MedicineBatch } from '../stock/batches.ts'
import { expiryText, isExpired } from '../stock/expiry.ts'
import { openStockAdjust } from '../stock/openStockAdjust.tsx'
import { batchesByExpiry, medicineStock, stockCostValue } from '../stock/stock.ts'
import { usePharmacy } from '../usePharmacy.ts'
import {
  formUnitWord,
  type Medicine,
  medicineDetail,
  needsPrescription,
  packingText,
  piecesText,
  profitText,
  saleUnits,
  stockText,
  unitChoice,
  unitFactor,
} from './medicine.ts'
import { openMedicineEditor } from './medicineEditor.tsx'

/**
 * Hands over the id and not the record, so that the page looks the medicine up in the store
 * whenever it renders.
 */
export const openMedicine = (id: string): void => void openPage(<MedicineDetailScreen id={id} />)

interface Props {
  medicine: Medicine
}

function MedicineDetailScreen({ id }: { id: string }) {
  const books = usePharmacy()
  const medicine = books.medicines.get(id)
  // The medicine can be deleted while its page is open, or an old id can be opened. The parts
  // below need a record, so the page stops here with a message.
  if (!medicine) {
    return (
      <Page title="Dawai">
        <EmptyState icon="search" title="Ye dawai nahi mili" text="Ye list se delete ho chuki hai." />
      </Page>
    )
  }
  return (
    <Page
      title={medicine.name}
      subtitle={dotted(medicine.formula, medicine.company)}
      actions={[
        { label: 'Edit', icon: 'edit', run: () => openMedicineEditor(books, medicine) },
        { label: 'Bill mein', icon: 'sale', kind: 'primary', run: () => sellMedicine(medicine) },
      ]}
      bottom={
        <>
          <Button icon="adjust" label="Stock theek" onPress={() => openStockAdjust(books, medicine)} />
          <Button icon="purchase" label="Purchase" onPress={() => openPurchaseForm({ med: id })} />
        </>
      }
    >
      <Panes stackBelow={700} gap={16}>
        <Stack>
          <StockSummary medicine={medicine} />
          <PackingAndRates medicine={medicine} />
        </Stack>
        <Batches medicine={medicine} />
      </Panes>
    </Page>
  )
}

/** Beside the list on a wide window. */
export function MedicineQuickView({ medicine }: Props) {
  const books = usePharmacy()
  return (
    <>
      <SectionCard title={medicine.name} subtitle={medicineDetail(medicine)}>
        <Stack>
          <WholeStock medicine={medicine} />
          <UnitPrices medicine={medicine} />
          <Stack row gap={8} wrap>
            <Button size="small" label="Edit" onPress={() => openMedicineEditor(books, medicine)} />
            <Button size="small" label="Stock theek" onPress={() => openStockAdjust(books, medicine)} />
            <Button size="small" kind="primary" label="Poori detail" onPress={() => openMedicine(medicine.uid)} />
          </Stack>
        </Stack>
      </SectionCard>
      <Batches medicine={medicine} most={6} />
    </>
  )
}

/**
 * The headline says "Khatam" for zero and for negative stock alike, but the line below it still
 * gives the count, so a stock of -3 stays visible. The value beside it is at the trade price.
 */
function WholeStock({ medicine }: Props) {
  const books = usePharmacy()
  const stock = medicineStock(books, medicine.uid)
  return (
    <div>
      <Text size="label">Kul stock</Text>
      <Text size="kpi" tone={stock > 0 ? undefined : 'danger'}>
        {stock > 0 ? stockText(medicine, stock) : 'Khatam'}
      </Text>
      <Text size="label">
        = {piecesText(medicine, stock)} • maal {money(stockCostValue(books, medicine))} (trade)
      </Text>
    </div>
  )
}

function StockSummary({ medicine }: Props) {
  const books = usePharmacy()
  const { uid, rack, minStock } = medicine
  // The lines of this month's bills, flattened into one list. Until the bills are loaded this
  // would add up to a false 0, so the tile shows "…" in the meantime.
  const lines = periodBills(books, periodRange('month')).flatMap(linesOf)
  // Adds up base, which is in pieces whatever unit was sold, so that stockText can split the sum
  // into boxes and strips. Lines of other medicines count as 0.
  const sold = sumOf(lines, ({ med, base }) => (med === uid ? base : 0))
  return (
    <Card>
      <Stack>
        <WholeStock medicine={medicine} />
        <Grid columns={[3, 3]} gap={8}>
          <StatTile label="Rack" value={rack || '—'} />
          <StatTile label="Kam se kam" value={minStock > 0 ? stockText(medicine, minStock) : '—'} />
          <StatTile label="Is mahine bika" value={books.bills.loaded ? stockText(medicine, sold) : '…'} />
        </Grid>
      </Stack>
    </Card>
  )
}

/**
 * The rate is for one piece, and each unit's price is the rate times the pieces in it. At a rate
 * of 5, with 10 pieces to a strip and 10 strips to a box, the rows read 5, 50 and 500. A bottle
 * packed singly gets one row.
 */
function UnitPrices({ medicine }: Props) {
  return (
    <div>
      <Text size="small" tone="kind">
        {packingText(medicine)}
      </Text>
      {saleUnits(medicine).map((unit) => (
        <KeyValueRow
          key={unit}
          label={unitChoice(medicine, unit).label}
          value={priceText(medicine.rate * unitFactor(medicine, unit))}
        />
      ))}
    </div>
  )
}

/**
 * Both prices are per piece, which makes them comparable. A rate of 10 against a trade price of 8
 * is a profit of 20% of the retail price; against 12 it is -20% and turns red. Equal prices still
 * count as a success. A medicine that is both scheduled and narcotic gets the narcotics text.
 */
function PackingAndRates({ medicine }: Props) {
  const { rate, tp, form, narcotic } = medicine
  return (
    <SectionCard title="PACKING AUR RATE">
      <Stack gap={8}>
        <UnitPrices medicine={medicine} />
        <KeyValueRow
          label={`Trade price: ${priceText(tp)} / ${formUnitWord(form)}`}
          value={profitText(rate, tp)}
          tone={rate < tp ? 'danger' : 'success'}
        />
        {needsPrescription(medicine) && (
          <InfoBox tone="warning" icon="prescription">
            {narcotic ? 'Narcotics register wali dawai — parchi zaroori' : 'Schedule dawai — doctor ki parchi zaroori'}
          </InfoBox>
        )}
      </Stack>
    </SectionCard>
  )
}

/**
 * Lists the medicine's batches by expiry and marks the one a sale would take from next. The limit
 * shortens the rows alone: the count in the heading is of all batches, so the quick view may say 9
 * while showing 6.
 */
function Batches({ medicine, most = Infinity }: Props & { most?: number }) {
  const books = usePharmacy()
  // One moment for the allocation and the badges, so that a batch cannot be expired for one and
  // still good for the other.
  const now = Date.now()
  const batches = batchesByExpiry(books, medicine.uid)
  // Asks the allocator where a single piece would come from, instead of repeating its rules here.
  // Expired batches are blocked whatever the shop's settings say, so that the mark points to stock
  // that can still be used. The result is read inside badge alone, which never runs when there are
  // no batches.
  const [next] = batchAllocator(() => batches, { ...books.settings, blockExpired: true }, now)(medicine.uid, 1).alloc
  // The order of the checks matters: a batch that is below zero and also expired shows "Minus",
  // and an expired one never gets as far as "Pehle" or "Theek".
  const badge = (batch: MedicineBatch) => {
    if (batch.stock < 0) return <Pill tone="danger">Minus</Pill>
    if (isExpired(batch.exp, now)) return <Pill tone="danger">Expired</Pill>
    // The allocation names a batch by its text and its counted expiry, so both have to agree. The
    // text alone could mark two batches that share a number but expire at different times.
    const isNext = batch.text === next.b && countedExpiry(batch) === next.e
    return <Pill tone={isNext ? 'warning' : 'success'}>{isNext ? 'Pehle' : 'Theek'}</Pill>
  }
  return (
    <SectionCard title="BATCHES (FIFO — PEHLE PURANA)" trailing={<Pill>{batches.length} batch</Pill>}>
      <Stack>
        {batches.length === 0 && <Text tone="muted">Koi batch nahi — purchase bill se stock aata hai.</Text>}
        {batches.slice(0, most).map((batch) => (
          <Stack key={batch.key} row align="center" gap={8}>
            <TwoLineText
              title={batchName(batch)}
              sub={dotted(`Exp ${expiryText(batch.exp)}`, distributorName(books, batch.dist))}
              wrapsSub
            />
            <Text size="name" align="end">
              {stockText(medicine, batch.stock)}
            </Text>
            {badge(batch)}
          </Stack>
        ))}
      </Stack>
    </SectionCard>
  )
}
