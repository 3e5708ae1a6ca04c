import { useState } from 'react'
import { isRefused } from '#core/database/refusal.ts'
import { quantityText, rateText } from '#core/formats/numberText.ts'
import { roundTo3Decimals } from '#core/formats/rounding.ts'
import { dotted } from '#core/formats/texts.ts'
import { nearZero } from '#core/formats/tolerances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { inform } from '#kit/overlays/notice.ts'
import { FormPage } from '#kit/shapes/FormPage.tsx'
import { bound, type PageForm, usePageForm } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { TradeStore } from '../BooksStore.ts'
import { type BooksBill, type BooksBillLine, baseQty, billNet, billNumberText } from '../bills/bill.ts'
import { rateOfParty } from '../counter/cart.ts'
import { allUnits, type ItemUnit, type StockItem, unitNamed } from '../items/item.ts'
import { itemsByCode } from '../items/itemSearch.ts'
import { pickItem } from '../items/pickItem.tsx'
import { rateFor } from '../items/rates.ts'
import { takeScannedItem } from '../items/takeScannedItem.ts'
import { billPartyName, customerName, supplierChoices } from '../parties/balances.ts'
import { pickCustomer } from '../parties/pickCustomer.ts'
import { supplierRate } from '../purchases/lastPurchaseRate.ts'
import { lineValue } from '../purchases/purchase.ts'
import { type Place, placeChoices } from '../stock/stockMove.ts'
import { useGoodsPages, useTrade } from '../useBooks.ts'
import { ReturnLines } from './ReturnLines.tsx'
import { refundedLines, refundWays, soldOn, usualRefund } from './refund.ts'
import { isSetOff, type ReturnLine, returnTotal, type TradeReturn } from './return.ts'
import { returnable } from './returnable.ts'

/** What is `left` of a bill's line counts in base units, `most` in the unit that is chosen. */
type Line = ReturnLine & { left?: number; most?: number }

interface Draft extends Record<'party' | 'refund' | 'reason' | 'note', string> {
  loc: Place
  lines: Line[]
}

interface Props {
  /** the bill that the goods were sold on */
  bill?: BooksBill
  toSupplier?: boolean
}

/** The form for a bill, once it is known what has come back from it already. */
export function BillReturnForm({ id }: { id: string }) {
  const { bills, returns } = useTrade()
  const bill = bills.get(id)
  if (!returns.loaded || !(bill || bills.loaded)) return <LoadingPage title="Customer wapsi" />
  if (bill) return <ReturnForm bill={bill} />
  return (
    <Page title="Customer wapsi">
      <EmptyState icon="return" title="Ye bill nahi mila" />
    </Page>
  )
}

/** Goods that a customer brings back, or that go back to a supplier. */
export function ReturnForm({ bill, toSupplier = false }: Props) {
  const books = useTrade()
  const { claims } = useGoodsPages()
  const { close } = usePage()
  const [uid] = useState(() => books.kind.families.returns.newId())
  const form = usePageForm<Draft>(() => ({
    party: bill?.cust ?? '',
    refund: bill ? usualRefund(books, bill) : 'cash',
    reason: [...(claims?.reasons.keys() ?? [])].at(toSupplier ? -1 : 0) ?? '',
    // Purchases go there too.
    loc: toSupplier && books.settings.godam ? 'godam' : 'vodevu',
    lines: bill ? linesOfBill(books, bill) : [],
    note: '',
  }))
  // What goes back to a supplier is valued at its cost.
  const showsAmounts = !(toSupplier && books.hidesCost)
  const save = async ({ reason, note, ...draft }: Draft) => {
    const saved = await books.db.addReturn(uid, {
      ...draft,
      kind: toSupplier ? 'sup' : 'cust',
      bill: bill?.uid,
      note: note.trim(),
      ...(claims && { reason, status: toSupplier ? 0 : 1 }),
    })
    if (isRefused(saved)) return saved.refused
    close()
    inform(showsAmounts ? refundText(saved) : 'Wapsi save ho gayi')
  }
  return (
    <FormPage
      title={toSupplier ? books.kind.words.goods.returns.toSupplierTitle : 'Customer wapsi'}
      subtitle="Stock khud wapas / kam ho jaye ga"
      isChanged={form.changed.length > 0}
      saveLabel="Wapsi save karein"
      save={() => save(form.values)}
    >
      <Panes shares={[2, 3]} stackBelow={800} gap={12}>
        <Stack>
          <TermsCard {...{ form, bill, toSupplier }} />
          <InfoBox>
            {toSupplier ? 'Maal stock se nikal jaye ga.' : 'Maal stock mein wapas aa jaye ga.'} "Khate mein kam karein"
            se baqi kam hota hai, cash se khata nahi badalta.
          </InfoBox>
        </Stack>
        <Stack>
          <LinesCard {...{ form, bill, toSupplier, showsAmounts }} />
          <Card>
            <Stack>
              {showsAmounts && (
                <KeyValueRow
                  label="Wapsi ki raqam"
                  value={<Money amount={returnTotal({ lines: pricedLines(books, form.values.lines, bill) })} />}
                  tone="danger"
                  total
                />
              )}
              <TextField label="Wajah / note" {...bound(form, 'note')} />
            </Stack>
          </Card>
        </Stack>
      </Panes>
    </FormPage>
  )
}

function linesOfBill(books: TradeStore, bill: BooksBill): Line[] {
  const earlier = books.returns.where('bill', bill.uid).flatMap(({ lines }) => lines)
  const inBase = bill.lines.map((sold) => ({ item: sold.item, qty: baseQty(sold), f: 1, sold }))
  return returnable(inBase, earlier, (back, { sold }) => soldOn(bill, back).includes(sold)).map((left, at) => {
    const sold = bill.lines[at]
    const { most, f } = soldIn(sold, left)
    const item = books.items.get(sold.item)
    // 8 pieces are no exact part of a dozen
    const [unit] = item && Math.abs(most * f - left) > nearZero ? unitsFor(item, sold) : []
    return { item: sold.item, name: sold.name, qty: 0, left, ...soldIn(sold, left, unit) }
  })
}

type Unit = Pick<ItemUnit, 'n' | 'f'>

/** What was sold by the dozen comes back by the piece, too. */
function unitsFor(item: StockItem, sold?: BooksBillLine): Unit[] {
  const units = allUnits(item)
  if (!sold) return units
  return [...units.filter(({ n, f }) => f < sold.f && n !== sold.unit), { n: sold.unit, f: sold.f }]
}

/** A bill's line in this unit, or in its own. */
const soldIn = ({ unit, f: size, price }: BooksBillLine, left: number, { n, f }: Unit = { n: unit, f: size }) => ({
  unit: n,
  f,
  rate: (price * f) / size,
  price: undefined,
  most: roundTo3Decimals(left / f),
})

/** Goods of a bill at what is paid back for them. */
const pricedLines = (books: TradeStore, lines: readonly Line[], bill?: BooksBill): Line[] =>
  bill ? refundedLines(bill, lines, books.returns.where('bill', bill.uid)) : [...lines]

function lineOfItem(
  books: TradeStore,
  item: StockItem,
  toSupplier: boolean,
  party: string,
  unitName = books.kind.sellingUnit(item),
): Line {
  const { kind } = books
  const { n: unit, f } = unitNamed(item, unitName)
  const rate = toSupplier
    ? supplierRate(books, item, f, { sup: party })
    : rateFor(kind, item, unit, rateOfParty(books, party))
  return { item: item.uid, name: kind.lineName(item), unit, f, qty: 1, rate }
}

/** What this party paid, or asked for, takes the place of another's rates. */
const linesFor = (books: TradeStore, lines: readonly Line[], toSupplier: boolean, party: string): Line[] =>
  lines.map((line) => {
    const item = books.items.get(line.item)
    return item ? { ...lineOfItem(books, item, toSupplier, party, line.unit), qty: line.qty } : line
  })

function refundText(goods: TradeReturn): string {
  const amount = money(returnTotal(goods))
  if (isSetOff(goods)) return `Khate mein ${amount} kam ho gaya`
  return goods.kind === 'sup' ? `Supplier se ${amount} wapas lein` : `Customer ko ${amount} wapas dein`
}

interface CardProps extends Props {
  form: PageForm<Draft>
  toSupplier: boolean
}

function TermsCard({ form, bill, toSupplier }: CardProps) {
  const books = useTrade()
  const { claims } = useGoodsPages()
  const reasons = [...(claims?.reasons ?? [])]
    .slice(0, toSupplier ? undefined : -1)
    .map(([value, label]) => ({ value, label: label.split(' /')[0] }))
  return (
    <Card>
      <Stack>
        <Party {...{ form, bill, toSupplier }} />
        {claims && <Chips label="Wajah" choices={reasons} {...bound(form, 'reason')} />}
        <Panes shares={[3, 2]} stackBelow={300}>
          <Dropdown
            label={toSupplier ? 'Paise' : 'Wapas kaise'}
            choices={refundWays(toSupplier)}
            {...bound(form, 'refund')}
          />
          {books.settings.godam && (
            <Dropdown
              label={toSupplier ? 'Kahan se' : 'Maal kahan'}
              choices={placeChoices}
              value={form.values.loc}
              onChange={(loc) => form.set({ loc })}
            />
          )}
        </Panes>
      </Stack>
    </Card>
  )
}

function Party({ form, bill, toSupplier }: CardProps) {
  const books = useTrade()
  const { party } = form.values
  if (bill) {
    const sub = dotted(billPartyName(books, bill), dateText(bill.date), money(billNet(bill)))
    return <TwoLineText title={`Bill ${billNumberText(books, bill)}`} sub={sub} />
  }
  const linesOf = (party: string) => linesFor(books, form.latest().lines, toSupplier, party)
  if (toSupplier) {
    const choose = (party: string) => form.set({ party, lines: linesOf(party) })
    return <Dropdown label="Supplier" choices={supplierChoices(books)} autoFocus value={party} onChange={choose} />
  }
  const choose = async () => {
    const chosen = await pickCustomer(books)
    if (chosen) form.set({ party: chosen, lines: linesOf(chosen) })
  }
  return (
    <Button
      icon="customers"
      wide
      label={party ? customerName(books, party) : 'Customer chunein (optional)'}
      onPress={choose}
    />
  )
}

function LinesCard({ form, bill, toSupplier, showsAmounts }: CardProps & { showsAmounts: boolean }) {
  const books = useTrade()
  const { claims } = useGoodsPages()
  const { words } = books.kind
  const addItem = (item: StockItem | undefined) => {
    const { lines, party } = form.latest()
    if (item) form.set({ lines: [...lines, lineOfItem(books, item, toSupplier, party)] })
  }
  const add = async () => addItem(await pickItem(books))
  useScans((code) => !bill && takeScannedItem(books, code, addItem))
  const detail = ({ item: id, rate, price = rate, unit, most }: Line) => {
    const item = books.items.get(id)
    return dotted(
      // parts of several brands may have one name
      item?.brand,
      showsAmounts ? `${rateText(price)} / ${unit}` : unit,
      most !== undefined && (most > 0 ? `bill mein ${quantityText(most)}` : 'poora wapas ho chuka'),
      bill && item && claims?.lineNote(item, bill),
    )
  }
  const unit = (line: Line, at: number) => {
    const item = books.items.get(line.item)
    if (!item) return null
    const units = unitsFor(item, bill?.lines[at])
    if (units.length < 2) return null
    const choose = (name: string) => {
      const { lines, party } = form.latest()
      const { qty, left = 0 } = lines[at]
      const chosen = units.find(({ n }) => n === name)
      const next = bill
        ? { ...lines[at], ...soldIn(bill.lines[at], left, chosen) }
        : lineOfItem(books, item, toSupplier, party, name)
      // 12 pieces are no 12 dozen: more than there was is typed anew
      form.set({ lines: lines.with(at, { ...next, qty: qty > (next.most ?? qty) ? 0 : qty }) })
    }
    const choices = textChoices(units.map(({ n }) => n))
    return <Chips label={`${line.name}: unit`} choices={choices} value={line.unit} onChange={choose} enter="skip" />
  }
  return (
    <SectionCard
      title={words.items}
      actions={!bill && <Button icon="add" label={`${words.item} add karein`} onPress={add} />}
    >
      <Stack>
        <ReturnLines
          lines={pricedLines(books, form.values.lines, bill)}
          detail={detail}
          amount={showsAmounts ? lineValue : undefined}
          unit={unit}
          onChange={(lines) => form.set({ lines })}
          isScanned={(code) => {
            const scanned = itemsByCode(books, code).map(({ uid }) => uid)
            return ({ item }) => scanned.includes(item)
          }}
        />
      </Stack>
    </SectionCard>
  )
}
