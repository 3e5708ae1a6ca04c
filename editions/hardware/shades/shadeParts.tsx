import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { customerName } from '#editions/shopTemplate/parties/balances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup, Chips } from '#kit/buttons/Chips.tsx'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { namedChoices } from '#kit/fields/namedChoices.ts'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { Swatch } from '#kit/pictures/Swatch.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type HardwareStore, hardwareDb } from '../kind.ts'
import { type Formula, type PaintShade, shadeDisplayName } from './shade.ts'
import { editShadeTint } from './shadeActions.tsx'
import { canSizes, firstShadeOf, paintBrands, paintProductTypes, shadeCardOf } from './shadeCards.ts'

/** The brands, the chosen brand's shade card, and the colour. */
export function ShadeCard({ form, ownBrands }: { form: FormState<Formula>; ownBrands: readonly string[] }) {
  const { brand, code, name, color } = form.values
  const card = shadeCardOf(brand)
  const isPhone = useIsPhone()
  return (
    <Card>
      <Stack>
        <Chips
          label="Brand"
          choices={namedChoices(paintBrands(ownBrands), brand)}
          value={brand}
          onChange={(brand) => form.set(firstShadeOf(brand))}
        />
        {card.length > 0 ? (
          <ChipGroup label="Shade card">
            {card.map((shade) => (
              <Chip
                key={shade.code}
                label={shade.code}
                swatch={shade.color}
                hint={shade.name}
                selected={shade.code === code}
                onPress={() => form.set(shade)}
              />
            ))}
          </ChipGroup>
        ) : (
          <>
            <Text tone="muted">Is brand ka shade card nahi hai. Code aur naam khud likhein.</Text>
            <Panes stackBelow={0}>
              <TextField label="Shade code" {...bound(form, 'code')} />
              <TextField label="Shade ka naam" isPrivate {...bound(form, 'name')} />
            </Panes>
          </>
        )}
        <Swatch colour={color} size={isPhone ? 90 : 150} caption={dotted(`${brand} ${code}`, name)} />
      </Stack>
    </Card>
  )
}

export function FormulaCard({ form }: { form: FormState<Formula> }) {
  const { product, size, tints } = form.values
  const edit = (position: number) => editShadeTint(tints, position, (tints) => form.set({ tints }))
  return (
    <Card>
      <Stack>
        <Dropdown label="Paint" choices={namedChoices(paintProductTypes, product)} {...bound(form, 'product')} />
        <Segmented label="Dabbay ka size" choices={namedChoices(canSizes, size)} {...bound(form, 'size')} wide />
        <SectionTitle caption>{`TINT FORMULA (1 ${size.toUpperCase()})`}</SectionTitle>
        <VirtualList label="Tints" rows={tints} rowKey={(_, at) => at} rowHeight={40} onOpen={(_, at) => edit(at)}>
          {({ n, q, c }) => (
            <ListRow height={40}>
              <Swatch colour={c || 'FFFFFF'} size={14} />
              <TwoLineText title={n} />
              <Text size="name">{q}</Text>
            </ListRow>
          )}
        </VirtualList>
        <Button icon="add" label="Tint add karein" onPress={() => edit(tints.length)} />
      </Stack>
    </Card>
  )
}

interface SavedProps {
  books: HardwareStore
  /** empty for the formulas of all customers */
  cust: string
  loadedId: string
  onLoad: (shade: PaintShade) => void
  onClearCustomer: () => void
}

export function SavedFormulas({ books, cust, loadedId, onLoad, onClearCustomer }: SavedProps) {
  const [text, setText] = useState('')
  const matches = matchesSearch(text)
  const found = (cust ? books.shades.where('cust', cust) : books.shades.rows)
    .filter((shade) => matches(shade.code, shade.name, customerName(books, shade.cust)))
    .slice(0, 30)
  const hint = 'Shade code ya customer'
  return (
    <SectionCard
      title={cust ? `${customerName(books, cust)} ke formule` : 'Save kiye formule'}
      trailing={
        cust && <Button size="small" icon="close" iconOnly label="Customer hatayein" onPress={onClearCustomer} />
      }
    >
      <Stack gap={8}>
        <SearchField label={hint} value={text} onChange={setText} />
        {found.length === 0 && <Text tone="muted">Koi formula nahi</Text>}
        <VirtualList label="Formule" rows={found} rowKey={({ uid }) => uid} rowHeight={52} onOpen={onLoad}>
          {(shade) => (
            <ListRow>
              <Swatch colour={shade.color} size={30} />
              <TwoLineText
                wrapsSub
                title={shadeDisplayName(shade)}
                sub={dotted(customerName(books, shade.cust), shade.product, dateText(shade.createdAt))}
              />
              {shade.uid === loadedId && <Pill tone="primary">Khula</Pill>}
              <RemoveButton label="Delete" onPress={() => deleteShadeFormula(books, shade)} />
            </ListRow>
          )}
        </VirtualList>
      </Stack>
    </SectionCard>
  )
}

async function deleteShadeFormula({ shop }: HardwareStore, shade: PaintShade): Promise<void> {
  if (await confirmDelete({ title: 'Formula delete?', text: shadeDisplayName(shade) }))
    accepted(await hardwareDb(shop).deleteShade(shade.uid))
}
