/*
 * Lets the user pick a vehicle, lists the parts that fit it and turns the ticked ones into a new
 * sale. The screen holds the vehicle and the ticked ids. The selector and the chips of common
 * vehicles both change that vehicle through one onChange, and the fitting parts are derived again
 * from it and the shop's items. The result list filters those parts by category and reports a tick
 * back through toggle. Without a company nothing matches, and a phone then leaves the result side
 * out.
 */
import { useMemo, useState } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { openNewSale } from '#editions/shopTemplate/counter/openNewSale.tsx'
import { openItem } from '#editions/shopTemplate/items/ItemDetail.tsx'
import { categoryOf, displayName, sameGroup } from '#editions/shopTemplate/items/item.ts'
import { CategoryBadge, rackText } from '#editions/shopTemplate/items/itemParts.tsx'
import { totalQty } from '#editions/shopTemplate/stock/stock.ts'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone, useNarrowerThan } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Price } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type AutoPartsStore, autoParts } from '../kind.ts'
import { type Part, primaryPartNo } from '../parts/part.ts'
import {
  buildVehicleIndex,
  commonVehicles,
  companiesOf,
  fitsVehicle,
  isSameName,
  modelsOf,
  type Vehicle,
  vehicleTypeOf,
  vehicleTypes,
} from './vehicles.ts'

/**
 * The starting choice, and the base to which a change of vehicle type returns. An empty company
 * means that nothing is chosen yet, unlike the empty model and the year 0, which match every model
 * and every year.
 */
const noVehicle: Vehicle = { type: 'car', company: '', model: '', year: 0 }

/**
 * Parts of the name that stand for "all" are falsy and drop out: Toyota with no model and the year
 * 2016 gives "Toyota 2016", and with the year 0 just "Toyota".
 */
const vehicleText = ({ company, model, year }: Vehicle) => [company, model, year].filter(Boolean).join(' ')

/**
 * The summary's category count and the grouping of the results both use this key, so the two agree
 * on which category a part belongs to.
 */
const categoryKey = (part: Part) => categoryOf(autoParts, part.cat).key

/** From a vehicle to every part that fits it, and from the ticked ones to a bill. */
export function VehicleFinderScreen() {
  const books = useBooks<typeof autoParts>()
  const isPhone = useIsPhone()
  const [vehicle, setVehicle] = useState(noVehicle)
  // Ids rather than parts, and they stay when the vehicle changes: a part ticked for one vehicle
  // is ticked again when the user comes back to it.
  const [tickedIds, setTickedIds] = useState<readonly string[]>([])
  const { items } = books
  // An empty company makes the condition falsy for every row, so the list is empty until a company
  // is chosen, whatever the type and year say.
  const parts = useMemo(
    () => items.rows.filter((part) => vehicle.company && fitsVehicle(part, vehicle)),
    [items, vehicle],
  )
  // A part that was ticked for another vehicle must not reach the bill unseen.
  const ticked = parts.filter(({ uid }) => tickedIds.includes(uid))
  const toggle = ({ uid }: Part) =>
    setTickedIds(tickedIds.includes(uid) ? tickedIds.filter((id) => id !== uid) : [...tickedIds, uid])
  // Each ticked part becomes one line of quantity 1 in its base unit, and the vehicle's name
  // becomes the site of the sale. Afterwards every tick is dropped, also those kept for other
  // vehicles that are not on this bill.
  const makeBill = () => {
    openNewSale({
      site: vehicleText(vehicle),
      lines: ticked.map(({ uid, base }) => ({ item: uid, unit: base, qty: 1 })),
    })
    setTickedIds([])
  }
  // With three ticked parts this reads "Bill banayein (3 parts)" on a phone and "Bill banayein
  // (3)" elsewhere.
  const billLabel = `Bill banayein (${ticked.length}${isPhone ? ' parts' : ''})`
  const phoneSubtitle = vehicle.company
    ? `${vehicleText(vehicle)} • ${parts.length} parts`
    : 'Gari chunein, us ke sab parts'
  // Shared by the selector and the common vehicles, so that a chip pressed in one shows up at once
  // in the dropdowns of the other.
  const selector = { books, vehicle, onChange: setVehicle }
  return (
    <Page
      title="Gari se Part"
      subtitle={isPhone ? phoneSubtitle : 'Car / bike / rickshaw / truck → company → model → saal'}
      floating={ticked.length > 0 ? { label: billLabel, icon: 'sale', run: makeBill } : undefined}
    >
      <Panes shares={[4, 7]} stackBelow={isPhone ? Infinity : 0} gap={12}>
        <Stack>
          <Selector {...selector} />
          {vehicle.company && <Summary books={books} parts={parts} />}
          {!(isPhone && vehicle.company) && <CommonVehicles {...selector} />}
        </Stack>
        {vehicle.company ? (
          <Results {...{ books, parts, ticked, toggle }} name={vehicleText(vehicle)} />
        ) : (
          !isPhone && (
            <EmptyState
              icon="autoparts"
              title="Gari chunein"
              text="Company chunte hi us ke sab parts yahan aa jayein ge."
            />
          )
        )}
      </Panes>
    </Page>
  )
}

interface SelectorProps {
  books: AutoPartsStore
  vehicle: Vehicle
  onChange: (vehicle: Vehicle) => void
}

/**
 * The last entry of the year dropdown, which counts down to it.
 */
const oldestYear = 1980

/**
 * Narrows the vehicle from type to company, model and year. A new type resets everything else, the
 * year included. A new company clears only the model, since models belong to a company, and keeps
 * the year.
 */
function Selector({ books: { items }, vehicle, onChange }: SelectorProps) {
  const { type, company, model, year } = vehicle
  // Depends on the type as well as the items: each type has its own companies and models, so a
  // switch from car to bike needs another index.
  const index = useMemo(() => buildVehicleIndex(items.rows, type), [items, type])
  // Builds a dropdown's choices, with the empty value labelled as "all", and finds the selected
  // one regardless of case. A common-vehicle chip may carry a part's own spelling, such as
  // "toyota"; the value must then be the listed "Toyota" to match a choice. A name that is not
  // listed falls back to the empty choice.
  const names = (all: string, known: string[], chosen: string) => ({
    choices: ['', ...known].map((value) => ({ value, label: value || all })),
    value: known.find((name) => isSameName(name, chosen)) ?? '',
  })
  const newest = new Date().getFullYear() + 1
  // The year 0 comes first, then next year down to the oldest. If next year is 2026, the length is
  // 2026 - 1980 + 1 = 47, and the last index, 46, gives 1980 itself.
  const years = [0, ...Array.from({ length: newest - oldestYear + 1 }, (_, back) => newest - back)]
  return (
    <Card>
      <Stack>
        <Chips
          label="Gari ki qisam"
          form="tile"
          choices={vehicleTypes}
          value={type}
          onChange={(type) => onChange({ ...noVehicle, type })}
        />
        <Dropdown
          label="Company"
          {...names('Company chunein', companiesOf(index), company)}
          onChange={(company) => onChange({ ...vehicle, company, model: '' })}
        />
        <Panes stackBelow={0}>
          <Dropdown
            label="Model"
            {...names('Sab models', modelsOf(index, company), model)}
            onChange={(model) => onChange({ ...vehicle, model })}
          />
          <Dropdown
            label="Saal"
            choices={years.map((value) => ({ value, label: value ? `${value}` : 'Har saal' }))}
            value={year}
            onChange={(year) => onChange({ ...vehicle, year })}
          />
        </Panes>
      </Stack>
    </Card>
  )
}

function Summary({ books, parts }: { books: AutoPartsStore; parts: readonly Part[] }) {
  if (parts.length === 0) {
    const text = 'Part form mein "Gari add karein" se fitment daalein'
    return <HintTile framed icon="warning" tone="warning" title="Koi part fit nahi" text={text} />
  }
  // A quantity below zero counts as sold out too, as it does in the tile of the part.
  const soldOut = parts.filter(({ uid }) => totalQty(books, uid) <= 0).length
  const text = `${soldOut} khatam • ${new Set(parts.map(categoryKey)).size} category`
  return <HintTile framed icon="done" tone="success" title={`${parts.length} parts fit`} text={text} />
}

/**
 * Shortcuts to at most 12 vehicles of the current type. Pressing one replaces company and model
 * but keeps the year, so the list that follows can be shorter than the number on the chip, which
 * counts the parts of all years. A vehicle without a model is labelled with its company.
 */
function CommonVehicles({ books: { items }, vehicle, onChange }: SelectorProps) {
  const { type } = vehicle
  const common = useMemo(() => commonVehicles(items.rows, type, 12), [items, type])
  if (common.length === 0) return null
  return (
    <SectionCard title="Zyada parts wali gariyan">
      <Stack row gap={8} wrap>
        {common.map(({ company, model, parts }) => (
          <Chip
            key={`${company}|${model}`}
            icon={vehicleTypeOf(type).icon}
            label={`${model || company} (${parts.size})`}
            selected={isSameName(company, vehicle.company) && isSameName(model, vehicle.model)}
            onPress={() => onChange({ ...vehicle, company, model })}
          />
        ))}
      </Stack>
    </SectionCard>
  )
}

/**
 * The ticked parts must be the same objects as in parts, because a row finds its tick with
 * includes, which compares by identity. The screen ensures this by filtering one list from the
 * other.
 */
interface ResultsProps {
  books: AutoPartsStore
  name: string
  parts: readonly Part[]
  ticked: readonly Part[]
  toggle: (part: Part) => void
}

function Results({ books, name, parts, ticked, toggle }: ResultsProps) {
  // Outlives a change of vehicle, so it can name a category that the new parts do not have. The
  // chips then show "Sab" and the list falls back to all parts, while the choice returns with a
  // vehicle that has that category.
  const [chosen, choose] = useState('')
  if (parts.length === 0) return <EmptyState icon="search" title={`${name} ka koi part nahi mila`} />
  const byCategory = Map.groupBy(parts, categoryKey)
  // Walks the trade's own category list, so the chips keep its order whatever the order of the
  // parts, and categories without a fitting part are left out.
  const categories = autoParts.categories
    .filter(({ key }) => byCategory.has(key))
    .map(({ key, label }) => ({ value: key, label: `${label} (${byCategory.get(key)?.length})` }))
  return (
    <Stack>
      <Chips
        label="Category"
        choices={[{ value: '', label: `Sab (${parts.length})` }, ...categories]}
        value={byCategory.has(chosen) ? chosen : ''}
        onChange={choose}
      />
      <SectionCard
        title={`${name} • ${parts.length} parts`}
        subtitle={ticked.length > 0 ? `${ticked.length} parts chune` : 'Parts tick karein aur seedha bill banayein'}
        flush
      >
        <VirtualList
          rows={byCategory.get(chosen) ?? parts}
          rowKey={({ uid }) => uid}
          rowHeight={62}
          onOpen={toggle}
          onMore={({ uid }) => openItem(uid)}
          label="Parts"
        >
          {(part) => <FinderPartTile books={books} part={part} isTicked={ticked.includes(part)} toggle={toggle} />}
        </VirtualList>
      </SectionCard>
    </Stack>
  )
}

/**
 * One row of the results. Its height of 62 is the same number that the list is given as its row
 * height, so change both together.
 */
function FinderPartTile({
  books,
  part,
  isTicked,
  toggle,
}: Pick<ResultsProps, 'books' | 'toggle'> & { part: Part; isTicked: boolean }) {
  const isNarrow = useNarrowerThan(500)
  const stock = totalQty(books, part.uid)
  // The other parts of the same group, cheapest retail price first. The filter makes a new array,
  // so the sort does not reorder the one that sameGroup returned.
  const alternates = sameGroup(books.items, part)
    .filter((other) => other !== part)
    .sort((a, b) => a.retail - b.retail)
  // The set keeps the order in which brands first appear, so they are named from the cheapest
  // alternate on, each once, and parts without a brand add no empty name.
  const brands = [...new Set(alternates.map(({ brand }) => brand))].filter(Boolean)
  return (
    <ListRow height={62}>
      <Checkbox label={displayName(part)} hideLabel checked={isTicked} onChange={() => toggle(part)} />
      {!isNarrow && <CategoryBadge books={books} item={part} size={36} />}
      <Stack gap={0} grow>
        <TwoLineText
          title={displayName(part)}
          sub={dotted(part.brand, primaryPartNo(part), part.origin, rackText(part))}
          wrapsSub
        />
        {alternates.length > 0 && (
          <Text size="small" tone="info" oneLine>
            {`⇄ ${alternates.length} doosre brand: ${brands.join(', ')}`}
          </Text>
        )}
      </Stack>
      <Stack gap={0} align="end">
        <Text size="lineTotal">
          <Price amount={part.retail} />
        </Text>
        <Text size="small" tone={stock > 0 ? 'muted' : 'danger'} oneLine>
          {stock > 0 ? quantityText(stock, part.base) : <b>Khatam</b>}
        </Text>
      </Stack>
      <Button kind="quiet" size="small" icon="eye" iconOnly label="Part dekhein" onPress={() => openItem(part.uid)} />
    </ListRow>
  )
}
