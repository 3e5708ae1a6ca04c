/*
 * Finds medicines that can stand in for one another, for when the wanted one is out of stock. The
 * typed text and the chosen mode go through one function that searches and ranks, and the screen
 * derives the hint, the in-stock count and the "cheapest" mark from that ranked list. Because
 * these rely on the order of the list, a change to the sorting changes them too. From a row the
 * medicine can be opened or put on a bill.
 */
import { useMemo, useState } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { Button } from '#kit/buttons/Button.tsx'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { HintTile } from '#kit/surfaces/HintTile.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { sellMedicine } from '../counter/openSale.tsx'
import type { PharmacyStore } from '../kind.ts'
import { isShort, medicineStock } from '../stock/stock.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { openMedicine } from './MedicineDetail.tsx'
import { PiecePrice, StockPill } from './MedicineTile.tsx'
import { dosageFormLabel, type Medicine, medicineDetail } from './medicine.ts'
import { type SearchMode, sameFormula, searchMedicines } from './medicineSearch.ts'

const modes: Choice<SearchMode>[] = [
  { value: 'name', label: 'Naam se' },
  { value: 'formula', label: 'Formula se' },
  { value: 'company', label: 'Company se' },
]

const hint = 'Paracetamol, Ibuprofen, Aramol...'

/** Those in stock first, the cheapest of them at the top. */
function substitutes(books: PharmacyStore, text: string, mode: SearchMode): Medicine[] {
  // Blank text, or spaces alone, gives no results, and the screen then asks for input instead of
  // saying that nothing was found.
  if (!text.trim()) return []
  // By name, a single best hit is enough, because it serves just to tell which formula is wanted.
  // In the other modes named stays undefined.
  const [named] = mode === 'name' ? searchMedicines(books, text, 1, 'name') : []
  // A name that is found leads to the medicines of its formula. One that is not found is tried as
  // a formula, so a salt typed under "Naam se" can still give results. The other modes search by
  // their own field, without a limit.
  const found = named
    ? sameFormula(books, named)
    : searchMedicines(books, text, Infinity, mode === 'name' ? 'formula' : mode)
  // As a number, so that two medicines can be subtracted: 0 in stock, 1 out of stock, with
  // negative stock counting as out.
  const isOut = ({ uid }: Medicine) => Number(medicineStock(books, uid) <= 0)
  // Stock decides first and the piece price breaks ties. With A at 5 out of stock, B at 8 and C at
  // 6 both in stock, the order is C, B, A. The sort makes a new array, so the list that was
  // searched keeps its order.
  return found.toSorted((a, b) => isOut(a) - isOut(b) || a.rate - b.rate)
}

export function FormulaSearchScreen() {
  const books = usePharmacy()
  const [text, setText] = useState('')
  const [mode, setMode] = useState<SearchMode>('name')
  const found = useMemo(() => substitutes(books, text, mode), [books, text, mode])
  // Filtering keeps the order, so the first entry is the cheapest in stock. It gets the star if at
  // least two are in stock, since one alone has nothing to be cheaper than.
  const inStock = found.filter(({ uid }) => medicineStock(books, uid) > 0)
  // Decides between the results and the empty state, and lends its formula and form to the hint
  // above the list.
  const [first] = found
  return (
    <Page
      title="Formula se Search"
      subtitle="Ek dawai na ho to usi formula ki doosri"
      band={
        <Panes shares={[3, 2]} stackBelow={620}>
          <SearchField label="Dawai ya formula" hint={hint} value={text} onChange={setText} autoFocus />
          <Segmented label="Kis se dhoondein" choices={modes} value={mode} onChange={setMode} wide tall />
        </Panes>
      }
    >
      {first ? (
        <Stack>
          {mode !== 'company' && (
            <HintTile
              icon="formula"
              tone="kind"
              title={dotted(first.formula, dosageFormLabel(first.form))}
              text={`${found.length} ${found.length > 1 ? 'brands' : 'brand'} • ${inStock.length} stock mein`}
              framed
            />
          )}
          <Card space="none">
            <VirtualList
              label="Dawaiyan"
              rows={found}
              rowKey={({ uid }) => uid}
              rowHeight={86}
              onOpen={({ uid }) => openMedicine(uid)}
            >
              {(medicine) => <Substitute medicine={medicine} isBest={inStock.length > 1 && medicine === inStock[0]} />}
            </VirtualList>
          </Card>
          <InfoBox>Doctor ki likhi dawai na ho to customer ko ye options dikhayein</InfoBox>
        </Stack>
      ) : (
        <EmptyState
          icon="formula"
          title={text.trim() ? 'Kuch nahi mila' : 'Dawai ya formula likhein'}
          text="Usi salt ki sab brands, un ka stock aur rate yahan aayein ge."
        />
      )}
    </Page>
  )
}

/**
 * A result row with its stock, marks, piece price and a button that sells the medicine directly,
 * without opening its page.
 */
function Substitute({ medicine, isBest }: { medicine: Medicine; isBest: boolean }) {
  const books = usePharmacy()
  const { name, perPatta, uid } = medicine
  const stock = medicineStock(books, uid)
  // One strip or less is left, for medicines that come in strips of several pieces. With 10 to a
  // strip, a stock of 1 to 10 shows this pill in place of the usual stock pill, while 11 does not.
  // Where perPatta is 1 there is no strip to speak of.
  const isLastStrip = stock > 0 && perPatta > 1 && stock <= perPatta
  return (
    <ListRow height={86}>
      <Stack gap={4} grow>
        <TwoLineText title={name} sub={medicineDetail(medicine)} />
        <Stack row gap={4} wrap>
          {isLastStrip ? <Pill tone="warning">Sirf 1 patta</Pill> : <StockPill books={books} medicine={medicine} />}
          {isBest && (
            <Pill tone="kind" icon="star">
              Sab se sasti
            </Pill>
          )}
          {isShort(books, medicine) && <Pill tone="warning">Kam stock</Pill>}
        </Stack>
      </Stack>
      <PiecePrice medicine={medicine} />
      <Button size="small" icon="sale" iconOnly label={`${name} bill mein`} onPress={() => sellMedicine(medicine)} />
    </ListRow>
  )
}
