import { accepted } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { RowsCard } from '#editions/shared/dashboard/dashboardCards.tsx'
import type { StockItem } from '#editions/shopTemplate/items/item.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { nameWithSize } from '../items/item.ts'
import { type HardwareStore, hardwareDb } from '../kind.ts'
import { type RateChange, type RateKey, rateKeys, rateLabels } from './rateChange.ts'
import { differs, type RateEdits, savedRate } from './rateEdits.ts'

interface GridProps {
  items: readonly StockItem[]
  edits: RateEdits
  onEdit: (item: string, key: RateKey, text: string) => void
}

/** A field for every rate of every item. A card has no room for the cost. */
export function RateGrid({ items, edits, onEdit }: GridProps) {
  const name = (item: StockItem) => (
    <TwoLineText title={nameWithSize(item)} sub={dotted(`1 ${item.base}`, item.brand)} wrapsSub />
  )
  const field = (item: StockItem, key: RateKey, inTable: boolean) => {
    const typed = edits.get(item.uid)?.[key]
    const isChanged = differs(item, key, typed)
    return (
      <NumberField
        key={key}
        label={inTable ? `${nameWithSize(item)}: ${rateLabels[key]}` : rateLabels[key]}
        hideLabel={inTable}
        size="small"
        value={typed ?? `${savedRate(item, key)}`}
        isChanged={isChanged}
        help={isChanged && `pehle ${quantityText(savedRate(item, key))}`}
        onChange={(text) => onEdit(item.uid, key, text)}
      />
    )
  }
  const columns: Column<StockItem>[] = [
    { label: 'Item', cell: name },
    ...rateKeys.map((key) => ({
      label: rateLabels[key],
      width: 104,
      cell: (item: StockItem) => field(item, key, true),
    })),
  ]
  return (
    <DataTable
      label="Rates"
      surface
      columns={columns}
      rows={items}
      rowKey={({ uid }) => uid}
      rowHeight={64}
      card={(item) => (
        <Card space="small">
          <Stack gap={8}>
            {name(item)}
            <Grid columns={[3, 3]} gap={8}>
              {rateKeys.slice(0, 3).map((key) => field(item, key, false))}
            </Grid>
          </Stack>
        </Card>
      )}
      empty={<EmptyState icon="rate_board" title="Koi item nahi" />}
    />
  )
}

export interface TypedRaise {
  amount: string
  isPercent: boolean
  keys: readonly RateKey[]
}

interface RaiseProps {
  count: number
  raise: TypedRaise
  onChange: (raise: TypedRaise) => void
  onApply: () => void
}

const modes = [
  { value: false, label: '+ Rs' },
  { value: true, label: '+ %' },
]

export function RaiseCard({ count, raise, onChange, onApply }: RaiseProps) {
  const { keys } = raise
  const toggle = (key: RateKey) =>
    onChange({ ...raise, keys: keys.includes(key) ? keys.filter((one) => one !== key) : [...keys, key] })
  function apply() {
    if (!typedNumber(raise.amount)) return notice('Kitna badalna hai likhein (jaise 5 ya -10)', true)
    if (keys.length === 0) return notice('Kam se kam ek rate chunein', true)
    onApply()
    notice(`${count} items par lag gaya — check kar ke Save dabayein`)
  }
  return (
    <SectionCard title="Sab par ek saath" subtitle="Jaise sab sariya +5 Rs/kg ya cement +2%">
      <Stack>
        <Segmented
          label="Rupay ya percent"
          choices={modes}
          value={raise.isPercent}
          onChange={(isPercent) => onChange({ ...raise, isPercent })}
          wide
        />
        <NumberField
          label={raise.isPercent ? 'Kitne % (ghatana ho to -2)' : 'Kitne Rs / base unit (ghatana ho to -5)'}
          allowNegative
          value={raise.amount}
          onChange={(amount) => onChange({ ...raise, amount })}
          onSubmit={apply}
        />
        <ChipGroup label="Kaun se rate">
          {rateKeys.map((key) => (
            <Chip key={key} label={rateLabels[key]} selected={keys.includes(key)} onPress={() => toggle(key)} />
          ))}
        </ChipGroup>
        <Button wide icon="check" label={`${count} items par lagayein`} disabled={count === 0} onPress={apply} />
      </Stack>
    </SectionCard>
  )
}

export function RateHistory({ books }: { books: HardwareStore }) {
  async function undo({ uid, rows }: RateChange) {
    const text = `${rows.length} items ka rate pehle jaisa ho jaye ga.`
    if (await confirm({ title: 'Ye tabdeeli wapas karein?', text, yes: 'Haan, wapas' }))
      accepted(await hardwareDb(books.shop).undoRateChange(uid))
  }
  return (
    <RowsCard
      title="Pichli tabdeeliyan"
      subtitle="Ghalti ho to wapas karein"
      empty="Abhi koi tabdeeli nahi"
      rows={books.rateChanges.rows.slice(0, 8)}
      row={(change) => (
        <>
          <TwoLineText
            wrapsSub
            title={change.title || 'Rate badla'}
            sub={dotted(dateText(change.date), `${change.rows.length} items`, change.undone && 'wapas ho gaya')}
          />
          {!change.undone && (
            <Button size="small" icon="undo" iconOnly label="Tabdeeli wapas karein" onPress={() => undo(change)} />
          )}
        </>
      )}
    />
  )
}
