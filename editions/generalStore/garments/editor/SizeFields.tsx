/*
 * Draws the right half of the article form: sizes with their rates, colours, and the pieces of
 * each new combination. The chosen sizes and colours span a grid, and a cell gets a field only
 * where the opened article lacks that combination. Sizes and colours that were stored at opening
 * can't be taken away here, while ones added since then can. All parts read the same values and
 * report partial changes through set, so a new size shows up at once in the rates and in the grid.
 */
import { sameName } from '#core/formats/texts.ts'
import { compareSizes, knownSpelling } from '#core/products/garmentSizes.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { Cell } from '#kit/data/ListRow.tsx'
import { AddField } from '#kit/fields/AddField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { askText } from '#kit/overlays/askText.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { SizeGrid } from '../articles/SizeGrid.tsx'
import type { ArticleForm } from './ArticleFields.tsx'
import {
  gridColours,
  gridKey,
  missingCombinations,
  newCombinations,
  ratesOfSize,
  type SizeRates,
} from './articleValues.ts'

const standardSizes = ['XS', 'S', 'M', 'L', 'XL', 'XXL', '28', '30', '32', '34', '36', '38', '40', '42', 'Free']
const quickColours = ['Black', 'White', 'Blue', 'Red', 'Green', 'Grey', 'Brown', 'Maroon']

/**
 * Lets the user choose the sizes and decide whether each has its own rates. Turning the rates
 * switch in either direction drops the typed rows, unless the article was opened with rates by
 * size; then they are kept, so that switching off and on again does not lose the stored ones.
 */
export function SizeChoice(form: ArticleForm) {
  const { values, set, opened } = form
  const { sizes } = values
  // The standard sizes come first, taken in the spelling the article already uses so that one size
  // does not get two chips. The article's other sizes follow: with M and 44 chosen, M keeps its
  // standard place and 44 stands after Free.
  const offered = [...new Set([...standardSizes.map((size) => knownSpelling(size, sizes)), ...sizes])]
  // The set makes adding a size twice harmless. The sort works on the new array, so the list held
  // in the state is not reordered in place.
  const add = (size: string) => set({ sizes: [...new Set([...sizes, size])].sort(compareSizes) })
  function toggle(size: string) {
    if (!sizes.includes(size)) return add(size)
    // A size that has products stays chosen, and a press on it does nothing. Removing it here
    // would not delete those products.
    const isStored = opened.variants.some(({ variant }) => variant.size === size)
    // Takes away the size alone. Pieces and rates typed for it remain in the values and appear
    // again if the size is added back.
    if (!isStored) set({ sizes: sizes.filter((other) => other !== size) })
  }
  async function addOwn() {
    const typed = await askText({ title: 'Apna size', label: 'Size (misal: 44, 6-7 saal)', yes: 'Add' })
    // A cancelled question counts as an empty text, and an empty size is not added. Matching
    // against the offered sizes picks an existing chip instead of making a second one in another
    // spelling.
    const size = knownSpelling(typed ?? '', offered)
    if (size) add(size)
  }
  // the rows of single sizes start from the common rate as it is typed now
  const switchRates = (hasSizeRates: boolean) =>
    set({ hasSizeRates, ...(!opened.values.hasSizeRates && { sizeRates: {} }) })
  return (
    <SectionCard title="Sizes">
      <Stack>
        <ChipGroup label="Sizes">
          {offered.map((size) => (
            <Chip key={size} label={size} selected={sizes.includes(size)} onPress={() => toggle(size)} />
          ))}
          <Chip icon="add" label="Aur size" onPress={addOwn} />
        </ChipGroup>
        <Switch
          label="Har size ki alag qeemat"
          detail="Misal: bare size mehnge"
          on={values.hasSizeRates}
          onChange={switchRates}
        />
        {values.hasSizeRates && sizes.map((size) => <RatesRow key={size} {...form} size={size} />)}
      </Stack>
    </SectionCard>
  )
}

function RatesRow({ values, set, size }: ArticleForm & { size: string }) {
  const rates = ratesOfSize(values, size)
  // Writes the whole row, not just the typed rate. If a row shows 500 and 900 and the sale rate
  // becomes 950, the size stores 500 and 950, so its purchase rate is then held in the row as
  // well. Rows of other sizes are carried over unchanged.
  const field = (rate: keyof SizeRates, name: string) => (
    <NumberField
      label={`${size}: ${name}`}
      hideLabel
      prefix={name}
      size="small"
      value={rates[rate]}
      onChange={(text) => set({ sizeRates: { ...values.sizeRates, [size]: { ...rates, [rate]: text } } })}
    />
  )
  return (
    <Stack row gap={8}>
      <Cell width={52} align="start">
        <Pill tone="kind" large>
          {size}
        </Pill>
      </Cell>
      <Stack grow>
        <Grid columns={[2, 2]} gap={8}>
          {field('purchase', 'Khareed')}
          {field('sale', 'Sale')}
        </Grid>
      </Stack>
    </Stack>
  )
}

/**
 * Colours present at opening get a chip whose press does nothing, as products already carry them.
 * Those added since then get one that removes them. An article may have no colour at all.
 */
export function ColourChoice({ values: { colours, newColour }, set, opened }: ArticleForm) {
  // Looks among the chosen colours first and then among the quick ones, so a known colour typed
  // differently takes the known spelling. The set drops a repeated colour and the filter drops an
  // empty entry, so adding with an empty field leaves the colours as they were.
  const withColour = (typed: string) =>
    [...new Set([...colours, knownSpelling(typed, [...colours, ...quickColours])])].filter(Boolean)
  // Compared by sameName, so that a colour stored in another spelling is not offered a second
  // time.
  const offered = quickColours.filter((colour) => !colours.some((known) => sameName(known, colour)))
  return (
    <SectionCard title="Colors">
      <Stack>
        <AddField
          label="Color"
          hideLabel
          hint="Color likhein (na ho to khali chhor dein)"
          value={newColour}
          onChange={(newColour) => set({ newColour })}
          onAdd={() => set({ colours: withColour(newColour), newColour: '' })}
        />
        <ChipGroup label="Colors">
          {colours.map((colour) =>
            opened.values.colours.includes(colour) ? (
              <Chip key={colour} label={colour} selected onPress={() => {}} />
            ) : (
              <Chip
                key={colour}
                label={colour}
                icon="close"
                hint="Hatayein"
                selected
                onPress={() => set({ colours: colours.filter((other) => other !== colour) })}
              />
            ),
          )}
          {offered.map((colour) => (
            <Chip key={colour} label={`+ ${colour}`} onPress={() => set({ colours: withColour(colour) })} />
          ))}
        </ChipGroup>
      </Stack>
    </SectionCard>
  )
}

/** The pieces of each combination that the save will make, and a line on what it will do. */
export function NewPieces({ values, set, opened }: ArticleForm) {
  const { grid, qtyEach, sizes } = values
  // From the key of each combination the article lacks to the number of pieces it gets when its
  // cell stays empty. That number is shown as the hint, and a key that is absent marks a
  // combination that exists already.
  const missing = new Map(missingCombinations(values, opened).map(({ key, usual }) => [key, usual]))
  const made = newCombinations(values, opened).length
  const colours = gridColours(values)
  // Replaces the whole grid, so numbers typed before in single cells are lost. With an empty
  // common quantity the cells become empty again and show their hints, although the button then
  // reads 0.
  const fill = () => set({ grid: Object.fromEntries([...missing.keys()].map((key) => [key, qtyEach])) })
  // Draws one place of the grid. The colour may be empty, and the label of the field then says Qty
  // instead.
  const cell = (colour: string, size: string) => {
    const key = gridKey(colour, size)
    // An existing combination gets a word instead of a field: its stock is not changed through
    // this grid.
    if (!missing.has(key)) return <Text size="label">maujood</Text>
    return (
      <NumberField
        label={`${colour || 'Qty'} ${size}`}
        hideLabel
        size="small"
        hint={missing.get(key)}
        value={grid[key] ?? ''}
        onChange={(text) => set({ grid: { ...grid, [key]: text } })}
      />
    )
  }
  const ofNew = `${made} items banenge (${sizes.length} size × ${colours.length} color). Har aik ka apna barcode / price tag hoga.`
  const ofStored =
    made > 0
      ? `${made} naye items banenge. Baqi sab sizes update honge.`
      : 'Naam, category, qeemat aur photo sab sizes par lag jayegi.'
  // With nothing missing, as when a stored article gets no new size or colour, the card is left
  // out and just the line on what the save will do remains.
  return (
    <>
      {missing.size > 0 && (
        <SectionCard
          title={opened.isNew ? 'Har size / color ki qty' : 'Naye size / color ki qty'}
          subtitle="Khali khane mein halka likha number lagega"
          trailing={<Button size="small" enter="skip" label={`Sab mein ${qtyEach || 0}`} onPress={fill} />}
        >
          <SizeGrid label="Pieces" hasFields colours={colours} sizes={sizes} cell={cell} />
        </SectionCard>
      )}
      <InfoBox>{opened.isNew ? ofNew : ofStored}</InfoBox>
    </>
  )
}
