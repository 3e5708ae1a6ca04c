import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { percentText, quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money, priceText } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { openPage } from '#kit/frame/openPage.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { FactRows } from '#kit/typography/FactRows.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import type { TradeStore } from '../BooksStore.ts'
import { supplierName } from '../parties/balances.ts'
import { openPurchase } from '../purchases/PurchaseForm.tsx'
import { itemHistory, signedQuantity } from '../stock/itemHistory.ts'
import { godamQty, isShort, itemValue, shopFloorQty, totalQty } from '../stock/stock.ts'
import { openCountDialog, openShiftDialog } from '../stock/stockDialogs.tsx'
import { useGoodsPages, useScreens, useTrade } from '../useBooks.ts'
import { openItemForm } from './ItemForm.tsx'
import {
  allUnits,
  categoryOf,
  displayName,
  largestUnit,
  qtyInLargestUnit,
  type StockItem,
  unitChoices,
} from './item.ts'
import { CategoryBadge, ItemGone, rackText } from './itemParts.tsx'
import { rateFor } from './rates.ts'

export const openItem = (id: string): void => void openPage(<ItemDetail id={id} />)

interface Props {
  books: TradeStore
  item: StockItem
}

/** One item with its stock, its rates and its latest movements. */
function ItemDetail({ id }: { id: string }) {
  const books = useTrade()
  const own = useGoodsPages().detail
  const isPhone = useIsPhone()
  const { back } = usePage()
  const [shownId, show] = useState(id)
  const item = books.items.get(shownId)
  if (!item) return <ItemGone books={books} />
  const shown = { books, item, show }
  const actions: PageAction[] = [
    { label: 'Badlein', icon: 'edit', run: () => openItemForm({ item }) },
    { label: 'Stock theek karein', icon: 'adjust', run: () => openCountDialog(books, item) },
    ...own.actions(books, item),
    { label: 'Delete', icon: 'delete', kind: 'danger', run: async () => (await deleteItem(books, item)) && back() },
  ]
  return (
    <Page
      title={own.title(item)}
      subtitle={dotted(categoryOf(books.kind, item.cat).label, item.brand, rackText(item))}
      actions={actions}
      band={own.head?.(shown)}
      bottom={<StockButtons {...shown} isWide={isPhone} />}
    >
      <Panes stackBelow={isPhone ? Infinity : 0} gap={12}>
        <Stack>
          <StockCard {...shown} mark={own.mark(item)} />
          {isPhone && own.cards?.(shown)}
          {allUnits(item).length > 1 && <Converter {...shown} />}
          <RatesCard {...shown} />
        </Stack>
        <Stack>
          {!isPhone && own.cards?.(shown)}
          <Movements {...shown} openAll={own.history?.(books, item)} />
        </Stack>
      </Panes>
    </Page>
  )
}

async function deleteItem(books: TradeStore, item: StockItem): Promise<boolean> {
  const title = `${books.kind.words.item} delete karein?`
  const text = `${displayName(item)} list se hat jaye ga. Purane bills aur purchase waise hi rahein ge.`
  if (!(await confirmDelete({ title, text }))) return false
  accepted(await books.db.deleteItem(item.uid))
  return true
}

function StockButtons({ books, item, isWide }: Props & { isWide: boolean }) {
  const mayBuy = useMenu().has(useScreens().entries.pur)
  const buttons = [
    books.settings.godam && { icon: 'transfer', label: 'Godam shift', onPress: () => openShiftDialog(books, item) },
    mayBuy && {
      icon: 'purchase',
      label: 'Purchase',
      kind: 'primary' as const,
      onPress: () => openPurchase({ firstItem: item }),
    },
  ].filter((button) => !!button)
  return (
    <Stack row gap={8} justify="end" grow>
      {buttons.map((button) => (
        <Stack key={button.label} grow={isWide}>
          <Button {...button} wide={isWide} />
        </Stack>
      ))}
    </Stack>
  )
}

function StockCard({ books, item, mark }: Props & { mark: string }) {
  const { uid, base } = item
  const { godam } = books.settings
  const total = totalQty(books, uid)
  return (
    <Card>
      <Stack>
        <Stack row align="center">
          <CategoryBadge books={books} item={item} size={50} />
          <div>
            <Text size="caption">KUL STOCK{mark}</Text>
            <Text size="figure" tone={total <= 0 ? 'danger' : undefined}>
              {qtyInLargestUnit(item, total, false)}
            </Text>
            <Text size="small" tone="muted">
              = {dotted(quantityText(total, base), !books.hidesCost && `maal ${money(itemValue(books, item))}`)}
            </Text>
          </div>
        </Stack>
        <Grid columns={godam ? [3, 3] : [1, 1]} gap={8}>
          {godam && <StatTile label="Godam" value={quantityText(godamQty(books, uid), base)} />}
          {godam && <StatTile label="Dukaan" value={quantityText(shopFloorQty(books, uid), base)} />}
          <StatTile
            label="Kam se kam"
            value={quantityText(item.min, base)}
            valueTone={isShort(books, item) ? 'danger' : undefined}
          />
        </Grid>
      </Stack>
    </Card>
  )
}

function Converter({ books, item }: Props) {
  const [typed, setTyped] = useState('1')
  const [chosen, choose] = useState('')
  const units = allUnits(item)
  const unit = units.find(({ n }) => n === chosen) ?? largestUnit(item)
  const chips = units.map(({ n, f }) => {
    const rate = rateFor(books.kind, item, n, 'retail')
    return { value: n, label: `1 ${n} = ${quantityText(f, item.base)} • ${priceText(rate)}` }
  })
  return (
    <SectionCard title="UNIT BADLEIN (KHUD HISAAB)">
      <Stack>
        <Panes shares={[2, 3, 3]} stackBelow={0}>
          <NumberField label="Miqdar" value={typed} onChange={setTyped} />
          <Dropdown label="Unit" choices={unitChoices(item)} value={unit.n} onChange={choose} />
          <TextField
            label={`= ${item.base}`}
            value={quantityText(numberIn(typed) * unit.f, item.base)}
            onChange={() => {}}
            disabled
          />
        </Panes>
        <Chips label="Units" choices={chips} value={unit.n} onChange={choose} />
      </Stack>
    </SectionCard>
  )
}

function RatesCard({ books, item }: Props) {
  const { kind, hidesCost } = books
  const { cost, retail, wsMin, rack, sup, barcode } = item
  const unit = largestUnit(item)
  const rate = (amount: number) => <Price amount={amount} />
  const partyKinds = kind.offeredPartyKinds(books.settings)
  const from = wsMin > 0 ? ` (${quantityText(wsMin, item.base)}+)` : ''
  const margin = retail > 0 ? ((retail - cost) / retail) * 100 : 0
  return (
    <SectionCard title={`RATE (1 ${unit.n.toUpperCase()})`}>
      <Stack gap={8}>
        <Grid columns={hidesCost ? [2, 2] : [3, 3]} gap={8}>
          {!hidesCost && <StatTile label="Khareed" value={rate(cost * unit.f)} />}
          {partyKinds.slice(0, 2).map(({ key, label }) => (
            <StatTile key={key} label={label} value={rate(rateFor(kind, item, unit.n, key))} />
          ))}
        </Grid>
        <div>
          {partyKinds.slice(2).map(({ key, label }) => (
            <KeyValueRow
              key={key}
              label={key === 'wholesale' ? label + from : label}
              value={rate(rateFor(kind, item, unit.n, key))}
            />
          ))}
          <FactRows
            facts={[
              ['Munafa (retail)', !hidesCost && percentText(margin), signTone(margin)],
              ['Rack', rack],
              ['Supplier', sup && supplierName(books, sup)],
              ['Barcode', barcode],
            ]}
          />
        </div>
      </Stack>
    </SectionCard>
  )
}

function Movements({ books, item, openAll }: Props & { openAll?: () => unknown }) {
  const lines = books.loaded ? itemHistory(books, item.uid) : undefined
  return (
    <RowsCard
      title="Aana / jana"
      subtitle={lines && `${lines.length} entries`}
      all={{ label: 'Poori history', open: openAll }}
      empty={lines ? 'Abhi koi aana jana nahi' : 'Load ho raha hai…'}
      rows={lines?.slice(0, 25) ?? []}
      row={({ title, date, detail, kind, qty }) => (
        <>
          <TwoLineText title={title} sub={dotted(dateText(date), detail)} />
          <Text size="name" tone={kind === 'shift' ? 'info' : signTone(qty)}>
            {kind === 'shift' ? quantityText(qty, item.base) : signedQuantity(qty, item.base)}
          </Text>
        </>
      )}
    />
  )
}
