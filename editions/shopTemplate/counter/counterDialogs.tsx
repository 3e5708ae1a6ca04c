import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { quantityText } from '#core/formats/numberText.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { decimalText, fieldProblem, numberFieldText, numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { askText } from '#kit/overlays/askText.tsx'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { currentTheme } from '#kit/theme/currentTheme.ts'
import { displayName } from '../items/item.ts'
import { customerSites } from '../parties/balances.ts'
import { pickCustomer } from '../parties/pickCustomer.ts'
import { type Counter, changeCart, changeLine, optionsOf } from './Counter.ts'
import { withParty } from './cart.ts'

/** "Kiraya (Rs.)", in the shop's own currency. */
export const inCurrency = (label: string): string => `${label} (${currentTheme().currency.trim()})`

export async function chooseParty({ books, cart }: Counter, title?: string): Promise<void> {
  const id = await pickCustomer(books, title)
  if (!id) return
  // what was chosen before him is what the goods are for
  const { cust, site } = cart.get()
  cart.set(withParty(books, cart.get(), id, cust ? '' : site))
}

/** Udhaar stands in somebody's khata, so without a party it asks for one. False when there is still none. */
export async function hasPartyIfNeeded(counter: Counter): Promise<boolean> {
  const { books, cart } = counter
  const isMissing = () => cart.get().method === 'udhaar' && !books.customers.get(cart.get().cust)
  if (!isMissing()) return true
  await chooseParty(counter, `Udhaar ke liye ${books.kind.words.party} chunein`)
  return !isMissing()
}

export async function chooseMethod(counter: Counter, method: string): Promise<void> {
  const { method: before, isUdhaarOfParty } = counter.cart.get()
  changeCart(counter, { method, isUdhaarOfParty: false })
  if (!(await hasPartyIfNeeded(counter))) changeCart(counter, { method: before, isUdhaarOfParty })
}

/** A vehicle or site that the customer does not have yet is added to theirs. */
export async function chooseSite(counter: Counter): Promise<void> {
  const { books } = counter
  const site = await openSheet<string>({
    title: books.kind.words.site,
    width: 460,
    content: (close) => <SiteChoice counter={counter} onPick={close} />,
  })
  if (site === undefined) return
  const { cust } = counter.cart.get()
  changeCart(counter, { site })
  if (site && cust) accepted(await books.db.addCustomerSite(cust, site))
}

function SiteChoice({ counter: { books, cart }, onPick }: { counter: Counter; onPick: (site: string) => void }) {
  const { cust, site } = cart.get()
  const [text, setText] = useState(site)
  const { site: word, newSite } = books.kind.words
  const known = customerSites(books, cust).map((value) => ({ value, label: value }))
  const take = () => onPick(text.trim())
  return (
    <Stack>
      <TextField label={newSite[0]} value={text} onChange={setText} onSubmit={take} isPrivate />
      <Chips
        label={word}
        choices={[{ value: '', label: `${word} ke baghair` }, ...known]}
        value={site}
        onChange={onPick}
      />
      <Button kind="primary" wide label={newSite[1]} onPress={take} />
    </Stack>
  )
}

export async function chooseSalesman(counter: Counter): Promise<void> {
  const { salesmen = [] } = optionsOf(counter)
  if (salesmen.length === 0) return notice('Settings mein salesman add karein')
  const options = salesmen.map(({ n, pct }) => ({ key: n, label: pct > 0 ? `${n} (${quantityText(pct)}%)` : n }))
  const salesman = await chooseOption({ title: 'Salesman', options: [{ key: '', label: 'Koi nahi' }, ...options] })
  if (salesman !== undefined) changeCart(counter, { salesman })
}

export async function editLine(counter: Counter, key: number): Promise<void> {
  const { books, cart } = counter
  const line = cart.get().lines.find((line) => line.key === key)
  const item = line && books.items.get(line.item)
  if (!item) return
  await openForm({
    title: displayName(item),
    width: 420,
    saveLabel: 'OK',
    closesAtOnce: true,
    values: { qty: quantityText(line.qty), price: line.price === undefined ? '' : quantityText(line.price) },
    fields: ({ values, set }) => (
      <>
        <NumberField label={`Miqdar (${line.unit})`} value={values.qty} onChange={(qty) => set({ qty })} />
        <NumberField
          label={`Apna rate / ${line.unit} (khaali = rate list)`}
          enter="skip"
          value={values.price}
          onChange={(price) => set({ price })}
        />
      </>
    ),
    save: (values) => {
      const qty = typedNumber(values.qty)
      if (!qty) return 'Miqdar likhein'
      changeLine(counter, key, { qty, price: typedNumber(values.price) })
    },
  })
}

export async function editShade(counter: Counter, key: number): Promise<void> {
  const { books, screens, cart } = counter
  const { cust, lines } = cart.get()
  const shade = await screens.counter?.shades?.pick(books, cust, lines.find((line) => line.key === key)?.shade ?? '')
  if (shade !== undefined) changeLine(counter, key, { shade })
}

export async function editDiscount(counter: Counter): Promise<void> {
  const { disc, discPct } = counter.cart.get()
  await openForm({
    title: 'Discount',
    closesAtOnce: true,
    width: 420,
    saveLabel: 'OK',
    values: { text: discPct > 0 ? `${quantityText(discPct)}%` : numberFieldText(disc) },
    fields: ({ values, set }) => (
      <TextField
        label="Raqam ya % (jaise 200 ya 5%)"
        value={values.text}
        onChange={(text) => set({ text: decimalText(text.replace('%', '')) + (text.includes('%') ? '%' : '') })}
        isNumber
        isPrivate
      />
    ),
    save: ({ text }) => {
      const isPercent = text.endsWith('%')
      const typed = text.replace('%', '')
      const problem = fieldProblem(typed, isPercent ? { max: 100 } : {})
      if (problem) return problem
      const amount = numberIn(typed)
      changeCart(counter, isPercent ? { disc: 0, discPct: amount } : { disc: amount, discPct: 0 })
    },
  })
}

export async function editFreight(counter: Counter): Promise<void> {
  const { delivery, withDelivery, makes } = counter.cart.get()
  const offer = makes === 'bill' && counter.screens.editDelivery && optionsOf(counter).delivery?.[0]
  await openForm({
    title: counter.books.kind.words.freight,
    closesAtOnce: true,
    width: 420,
    saveLabel: 'OK',
    values: { amount: numberFieldText(delivery), withDelivery },
    fields: ({ values, set }) => (
      <>
        <NumberField label={inCurrency('Kiraya')} value={values.amount} onChange={(amount) => set({ amount })} />
        {offer && <Switch label={offer} on={values.withDelivery} onChange={(withDelivery) => set({ withDelivery })} />}
      </>
    ),
    save: ({ amount, withDelivery }) => void changeCart(counter, { delivery: numberIn(amount), withDelivery }),
  })
}

export async function editNote(counter: Counter): Promise<void> {
  const { note: value, makes } = counter.cart.get()
  const note = await askText({ title: makes === 'bill' ? 'Note' : 'Kaam / note', value })
  if (note !== undefined) changeCart(counter, { note })
}

/** The usual day counts, and the one that is set if it is another. */
export const validityChoices = (days: number) =>
  [...new Set([3, 7, 15, 30, days])].sort((a, b) => a - b).map((value) => ({ value, label: `${value} din` }))

export async function chooseValidity(counter: Counter): Promise<void> {
  const options = validityChoices(counter.cart.get().validDays).map(({ value, label }) => ({ key: `${value}`, label }))
  const days = await chooseOption({ title: 'Rate kitne din pakka?', options })
  if (days) changeCart(counter, { validDays: Number(days) })
}
