/*
 * Draws the left half of the article form: the card of common fields and the card of optional
 * ones. Neither keeps state of its own. Each field shows its part of the values and hands a
 * partial change to set, which merges it, so a field must name just what it changes. Word chips
 * write into the same values as the text fields beside them, and either way of entry updates the
 * other.
 */
import { sameName } from '#core/formats/texts.ts'
import { productBrands } from '#core/products/categoriesAndBrands.ts'
import { productFieldsOf, returnPolicyOf } from '#core/shop/shopOptions.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { PhotoField } from '#kit/fields/PhotoField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { OpeningStockPanel } from '../../products/OpeningStockPanel.tsx'
import { pickItemPhoto } from '../../products/pickItemPhoto.ts'
import { type ArticleValues, newStock, type OpenedArticle, optionalFields } from './articleValues.ts'

/**
 * Adds the state at opening to the typed values, so that the fields can tell a new article from a
 * stored one and old sizes from new ones.
 */
export interface ArticleForm extends FormState<ArticleValues> {
  opened: OpenedArticle
}

/** What all sizes and colours of an article have in common. */
export function MainFields({ values, set, opened }: ArticleForm) {
  const { categories } = useShop(returnPolicyOf)
  // Makes the field of one value. The names are limited to values that hold a number as typed
  // text, since the field passes its text on unchanged.
  const number = (name: 'purchase' | 'sale' | 'qtyEach' | 'lowAlert', label: string) => (
    <NumberField label={label} value={values[name]} onChange={(text) => set({ [name]: text })} />
  )
  // The two common rates disappear while each size has its own, because their rows in the size
  // card take over. The quantity is for pieces still to be made, so with a stored article its
  // label speaks of new sizes. The opening stock panel belongs to new articles alone and shows the
  // total worked out from the values as they are now.
  return (
    <Card>
      <Stack>
        <Stack row gap={16} align="start">
          <PhotoField
            label={values.photo ? 'Photo badlein' : 'Photo lagayein'}
            value={values.photo}
            onChange={(photo) => set({ photo })}
            pick={pickItemPhoto}
          />
          <Stack grow>
            <TextField
              label="Article naam / number (misal: Kurta K-102)"
              isPrivate
              autoFocus={opened.isNew}
              value={values.name}
              onChange={(name) => set({ name })}
            />
            <TextField label="Category" isPrivate value={values.category} onChange={(category) => set({ category })} />
          </Stack>
        </Stack>
        <WordChips
          label="Categories"
          words={categories}
          value={values.category}
          onChange={(category) => set({ category })}
        />
        <Grid columns={[2, 2]}>
          {!values.hasSizeRates && number('purchase', 'Khareed qeemat')}
          {!values.hasSizeRates && number('sale', 'Sale qeemat')}
          {number('qtyEach', opened.isNew ? 'Har size ki qty' : 'Naye size ki qty')}
          {number('lowAlert', 'Kam stock alert')}
        </Grid>
        {opened.isNew && (
          <OpeningStockPanel
            entry={values.stock}
            onChange={(change) => set({ stock: { ...values.stock, ...change } })}
            total={newStock(values, opened).total}
          />
        )}
      </Stack>
    </Card>
  )
}

interface WordProps {
  label: string
  words: readonly string[]
  value: string
  onChange: (word: string) => void
}

/** Words that a press puts into a field. */
function WordChips({ label, words, value, onChange }: WordProps) {
  // The match goes by sameName, not by exact text, and the chip gets the list's own spelling. A
  // typed word that is not in the list gives '', so no chip of the list is marked.
  return (
    <Chips
      label={label}
      choices={textChoices(words)}
      value={words.find((word) => sameName(word, value)) ?? ''}
      onChange={onChange}
    />
  )
}

/** The fields that the shop has switched on. */
export function OptionalFields({ values, set }: ArticleForm) {
  const switches = useShop(productFieldsOf)
  // Limited to the first eight, so that a shop with many brands does not fill the card with chips;
  // others can still be typed.
  const brands = useShop(productBrands).slice(0, 8)
  // The order of the fields comes from optionalFields, not from the order of the shop's switches.
  const shown = optionalFields.filter((field) => switches.includes(field.switch))
  // Without this a shop that uses none of the fields would see an empty card.
  if (shown.length === 0) return null
  return (
    <Card>
      <Stack>
        <Grid columns={[2, 2]}>
          {shown.map((field) => {
            const { name, label } = field
            // Both kinds of field share these props. The computed key makes the change touch this
            // one value and no other.
            const typed = { label, value: values[name], onChange: (text: string) => set({ [name]: text }) }
            // The test is whether the key isNumber exists, not what it holds, so a field with
            // isNumber set to false would still get a number field. The lang mark goes to the Urdu
            // name alone.
            return (
              <Stack key={name} justify="flex-end">
                {'isNumber' in field ? (
                  <NumberField {...typed} />
                ) : (
                  <TextField {...typed} lang={name === 'urdu' ? 'ur' : undefined} />
                )}
              </Stack>
            )
          })}
        </Grid>
        {switches.includes('brand') && brands.length > 0 && (
          <WordChips label="Brands" words={brands} value={values.brand} onChange={(brand) => set({ brand })} />
        )}
      </Stack>
    </Card>
  )
}
