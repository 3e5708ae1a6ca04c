/*
 * Edits one offer on a page of cards: what it gives, what it applies to and when it runs.
 * OfferEditor owns the form state and hands values and a set function to the cards, which hold no
 * offer data of their own. On saving, the values are checked, turned into terms and, for an
 * existing offer, combined with what is stored by then. The page closes after the database has
 * accepted the change.
 */
import { useMemo, useState } from 'react'
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { accepted } from '#core/database/refusal.ts'
import { systemSource } from '#core/database/source.ts'
import { differentNames, productCategories } from '#core/products/categoriesAndBrands.ts'
import { articleNames } from '#core/products/variants.ts'
import { type Offer, offers } from '#core/sales/offers/offer.ts'
import { returnPolicyOf } from '#core/shop/shopOptions.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup, Chips, type Choice } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { matchesSearch } from '#kit/formats/matchesSearch.ts'
import { periodRange } from '#kit/formats/periodRange.ts'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { type OfferValues, offerProblem, offerTerms, offerValues } from './offerValues.ts'

type Form = FormState<OfferValues>

/**
 * The literal values are checked against the offer's kinds but keep their own types, so the chips
 * can set kind directly. ValueCard shows different fields for each of them.
 */
export const offerKinds = [
  { value: 'percent', label: '% discount', icon: 'percent' },
  { value: 'bxgy', label: 'Lein + Free', icon: 'gift' },
  { value: 'fixed', label: 'Fixed qeemat', icon: 'rates' },
] as const satisfies Choice<Offer['kind']>[]

const scopes: Choice<OfferValues['scope']>[] = [
  { value: 'all', label: 'Sab items' },
  { value: 'category', label: 'Category' },
  { value: 'articles', label: 'Articles' },
]

/** Makes an offer, or changes or deletes the given one. */
export function OfferEditor({ offer }: { offer?: Offer }) {
  const shop = useShopController()
  const { close } = usePage()
  // Set once when the page opens and kept through later renders. A new offer therefore keeps one
  // uid, and saving again after a failure means the same offer. The values are the baseline for
  // noticing changes and for merging.
  const [opened] = useState(() => ({ uid: offer?.uid ?? systemSource.newUid(), values: offerValues(offer) }))
  // Starts as the very object in opened, since isChanged compares by reference. An edit makes a
  // new object, so typing something and taking it back still counts as changed.
  const [values, setValues] = useState(opened.values)
  // Builds on the latest state and not on the values of this render, so two changes in one event
  // are both kept.
  const form: Form = { values, set: (change) => setValues((old) => ({ ...old, ...change })) }

  async function save() {
    // The problem goes back to the form page and nothing is stored; the page stays open.
    const problem = offerProblem(values)
    if (problem) return problem
    // Read at the moment of saving, because the stored offer may have changed since the page was
    // opened.
    const now = shop.docs.get(offers, opened.uid)
    // Both go through the same conversion as the stored offer below, so the merge compares terms
    // with terms and not with typed text.
    const [typed, before] = [values, opened.values].map(offerTerms)
    // Three versions meet here: typed, as opened, and as stored now. Comparing the first two tells
    // what the user changed, so other changes made meanwhile can be kept. A new offer, or one no
    // longer stored, has nothing to merge and is saved as typed.
    const terms = offer && now ? withNewer(typed, before, offerTerms(offerValues(now))) : typed
    // The last argument is true for a new offer and false for an existing one.
    accepted(await shop.db.saveOffer(opened.uid, terms, !offer))
    close()
    notice('Offer save ho gaya')
  }
  async function remove() {
    // Declining leaves the page open with its typed values.
    if (!(await confirmDelete({ title: 'Delete?', text: 'Offer delete karein?' }))) return
    accepted(await shop.db.deleteDoc(offers.collection, opened.uid))
    close()
  }
  return (
    <FormPage
      title={offer ? 'Offer edit' : 'Naya offer'}
      actions={offer && [{ label: 'Delete', icon: 'delete', run: remove }]}
      isChanged={values !== opened.values}
      saveLabel="Offer save karein"
      save={save}
    >
      <Panes stackBelow={860} gap={14}>
        <Stack>
          <ValueCard {...form} />
          <ScopeCard {...form} />
        </Stack>
        <Stack>
          <TimeCard {...form} />
        </Stack>
      </Panes>
    </FormPage>
  )
}

function ValueCard({ values, set }: Form) {
  // The numbers stay text in the form, and the field's name picks the value to read and to set.
  // Fields of another kind are hidden but keep their text, so switching the kind back and forth
  // loses nothing.
  const number = (name: 'percent' | 'buyQty' | 'freeQty' | 'fixedPrice', label: string) => (
    <NumberField label={label} value={values[name]} onChange={(text) => set({ [name]: text })} />
  )
  return (
    <SectionCard title="Offer">
      <Stack>
        <TextField label="Naam (misal: Eid Sale)" autoFocus value={values.title} onChange={(title) => set({ title })} />
        <Chips label="Qisam" choices={offerKinds} value={values.kind} onChange={(kind) => set({ kind })} />
        {values.kind === 'percent' && number('percent', 'Discount %')}
        {values.kind === 'fixed' && number('fixedPrice', 'Har piece ki qeemat (misal: 999)')}
        {values.kind === 'bxgy' && (
          <>
            <Panes stackBelow={260}>
              {number('buyQty', 'Kitne lein')}
              {number('freeQty', 'Kitne free')}
            </Panes>
            <Text size="label">Bill ke sab se saste pieces free hote hain.</Text>
          </>
        )}
      </Stack>
    </SectionCard>
  )
}

function ScopeCard({ values, set }: Form) {
  const shop = useShopController()
  // The offer's present category is in the list too, so it can still be seen and chosen when no
  // product uses it any more.
  const categories = differentNames([values.category, ...returnPolicyOf(shop).categories, ...productCategories(shop)])
  return (
    <SectionCard title="Kis maal par?">
      <Stack>
        <Chips label="Kis maal par" choices={scopes} value={values.scope} onChange={(scope) => set({ scope })} />
        {values.scope === 'category' && (
          <Chips
            label="Category"
            choices={categories.map((value) => ({ value, label: value }))}
            value={values.category}
            onChange={(category) => set({ category })}
          />
        )}
        {values.scope === 'articles' && <ArticleChoice values={values} set={set} />}
      </Stack>
    </SectionCard>
  )
}

/** A shop with more articles than this finds them by a search. */
const MOST_CHIPS = 40

function ArticleChoice({ values: { articles }, set }: Form) {
  const shop = useShopController()
  // Kept apart from the form, so searching does not mark the offer as changed.
  const [search, setSearch] = useState('')
  const all = useMemo(() => articleNames(shop), [shop])
  const matches = matchesSearch(search)
  // Chosen articles are shown whether or not they match the search, as otherwise they could not be
  // taken out again. The limit applies to the matches before the two are joined: 2 chosen names
  // outside the first 40 matches give 42 chips. The set removes names that are in both.
  const shown = [...new Set([...articles, ...all.filter((name) => matches(name)).slice(0, MOST_CHIPS)])].sort()
  // The chosen names count here too: an offer that still names articles shows its chips even when
  // the shop has none left.
  if (all.length === 0 && shown.length === 0)
    return <Text tone="muted">Abhi koi article nahi. Pehle article banayein.</Text>
  // Makes a new array for both adding and removing, so the opened values that serve as the
  // baseline are not altered.
  const toggle = (name: string) =>
    set({ articles: articles.includes(name) ? articles.filter((other) => other !== name) : [...articles, name] })
  return (
    <>
      {all.length > MOST_CHIPS && (
        <TextField
          label="Article talash karein"
          icon="search"
          isSearch
          isPrivate
          clearable
          value={search}
          onChange={setSearch}
        />
      )}
      <ChipGroup label="Articles">
        {shown.map((name) => (
          <Chip key={name} label={name} selected={articles.includes(name)} onPress={() => toggle(name)} />
        ))}
      </ChipGroup>
    </>
  )
}

/**
 * A time of 0 means no bound, and the labels then say so. A picked day is widened to its start for
 * the beginning and to its end for the last day, so an offer ending on the 10th covers the whole
 * of the 10th. A cleared date passes through as it is and does not become a day.
 */
function TimeCard({ values: { startMs, endMs, active }, set }: Form) {
  return (
    <SectionCard title="Kab?">
      <Stack>
        <DateField
          label={`Shuru: ${startMs > 0 ? dateText(startMs) : 'abhi se'}`}
          clearable
          value={startMs}
          onChange={(day) => set({ startMs: day && periodRange('today', day).start })}
        />
        <DateField
          label={`Khatam: ${endMs > 0 ? dateText(endMs) : 'koi tareekh nahi'}`}
          clearable
          value={endMs}
          onChange={(day) => set({ endMs: day && periodRange('today', day).end })}
        />
        <Switch
          label="Offer chalu hai"
          detail="Band offer counter par nahi lagta"
          on={active}
          onChange={(active) => set({ active })}
        />
      </Stack>
    </SectionCard>
  )
}
