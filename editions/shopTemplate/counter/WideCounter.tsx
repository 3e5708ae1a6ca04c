import { amountText, quantityText } from '#core/formats/numberText.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { BillTotal } from '#kit/counter/BillTotal.tsx'
import { SplitCounter } from '#kit/counter/SplitCounter.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { money } from '#kit/formats/money.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { KeyHintsBar } from '#kit/shortcuts/KeyHintsBar.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { khataText } from '../parties/balances.ts'
import { placeChoices } from '../stock/stockMove.ts'
import { changeCart } from './Counter.ts'
import { withoutParty } from './cart.ts'
import { CustomerButtons, MainSaveButton, RestRow, SaveBillButtons, WithKey } from './counterControls.tsx'
import { editNote, validityChoices } from './counterDialogs.tsx'
import { type CounterKeys, counterKeyHints } from './counterKeys.ts'
import {
  AmountField,
  CartLines,
  CategoryChips,
  counterTitle,
  discountLabel,
  documentName,
  FoundItems,
  ItemSearchField,
  linesText,
  MethodChoice,
  RateChoice,
  type ViewProps,
} from './counterParts.tsx'
import type { CounterView } from './useCounter.tsx'

export function WideCounter({ view, keys }: ViewProps & { keys: CounterKeys }) {
  // Under a page that lies over another one, the shell shows its own bar of keys.
  const { pushed } = usePage()
  return (
    <Page
      title={counterTitle(view)}
      subtitle={`${documentName(view)} • ${view.options.hint}`}
      actions={pageActions(view)}
      fills
      noticesAtTitle
    >
      <SplitCounter
        keys={view.search.cursor.area}
        search={
          <>
            <ItemSearchField view={view} />
            <CategoryChips view={view} />
          </>
        }
        found={<FoundItems view={view} />}
        party={<PartyRow view={view} />}
        warning={<Balance view={view} />}
        totals={<Totals view={view} />}
        payment={view.isBill ? <Payment view={view} /> : <Validity view={view} />}
        buttons={<SaveButtons view={view} />}
      >
        <CartLines view={view} />
      </SplitCounter>
      {!pushed && <KeyHintsBar hints={counterKeyHints(view, keys, 'search', 'rate', 'save')} />}
    </Page>
  )
}

function pageActions({ actions, keyOf, cart, heldCount, counter, isBill }: CounterView): PageAction[] {
  const isEmpty = cart.lines.length === 0
  const { salesman, hold, held, quote, clear } = actions
  return [
    salesman && { label: cart.salesman || 'Salesman', icon: 'staff', keys: keyOf('salesman'), run: salesman },
    hold && { label: 'Hold', icon: 'hold', keys: keyOf('hold'), disabled: isEmpty, run: hold },
    held && { label: `Ruke hue bills (${heldCount})`, icon: 'sheets', keys: keyOf('held'), run: held },
    quote && { label: 'Quotation banayein', icon: 'quotation', iconOnly: true, disabled: isEmpty, run: quote },
    isBill && {
      label: cart.note ? `Note: ${cart.note}` : 'Note',
      icon: 'note',
      iconOnly: true,
      kind: cart.note ? ('accent' as const) : undefined,
      run: () => editNote(counter),
    },
    clear && { label: 'Sab hatayein', icon: 'delete', iconOnly: true, disabled: isEmpty, run: clear },
  ].filter((action) => !!action)
}

function PartyRow({ view }: ViewProps) {
  const { counter, books, cart, actions, keyOf } = view
  const { site } = books.kind.words
  return (
    <>
      <CustomerButtons
        books={books}
        cust={cart.cust}
        keys={keyOf('party')}
        onChoose={actions.party}
        onRemove={() => counter.cart.set(withoutParty(cart))}
      />
      <Button size="small" label={cart.site ? `${site}: ${cart.site}` : site} onPress={actions.site} />
      <RateChoice view={view} />
    </>
  )
}

function Balance({ view: { books, cart, figures, isBill } }: ViewProps) {
  const { balance, balanceAfter } = figures
  const limit = books.customers.get(cart.cust)?.limit ?? 0
  if (limit <= 0 && !isDue(Math.abs(balance))) return null
  return (
    <InfoBox tone={limit > 0 && balanceAfter > limit ? 'danger' : 'warning'} icon="ledger">
      {khataText('Pichla baqi', balance)}
      {isBill && ` • is bill ke baad ${khataText('', balanceAfter)}`}
      {limit > 0 && ` — limit ${money(limit)} (${amountText((balanceAfter / limit) * 100)}%)`}
    </InfoBox>
  )
}

function Totals({ view }: ViewProps) {
  const { counter, books, cart, figures, options, isBill, actions, keyOf } = view
  const freight = books.kind.words.freight + (cart.withDelivery ? ` • ${options.delivery?.[1].split(' ')[0]}` : '')
  return (
    <>
      <Stack gap={0}>
        <KeyValueRow label={`Subtotal (${linesText(view)})`} value={<Money amount={figures.subtotal} />} />
        <KeyValueRow
          label={<WithKey label={discountLabel(view)} keys={keyOf('disc')} />}
          value={figures.disc > 0 ? <Money amount={figures.disc} sign="−" /> : '—'}
          tone={figures.disc > 0 ? 'danger' : undefined}
          onOpen={actions.disc}
        />
        <KeyValueRow
          label={<WithKey label={freight} keys={keyOf('delivery')} />}
          value={cart.delivery > 0 ? <Money amount={cart.delivery} /> : '—'}
          onOpen={actions.delivery}
        />
        {isBill && options.gstPercent !== undefined && (
          <KeyValueRow
            label={`GST ${quantityText(options.gstPercent)}% (${cart.withGst ? 'on' : 'off'})`}
            value={figures.tax > 0 ? <Money amount={figures.tax} /> : '—'}
            onOpen={() => changeCart(counter, { withGst: !cart.withGst })}
          />
        )}
      </Stack>
      <BillTotal label="TOTAL" amount={figures.total} />
    </>
  )
}

function Payment({ view }: ViewProps) {
  const { counter, books, cart, figures, keyOf, save } = view
  const key = keyOf('given')
  const label = (cart.method === 'cash' ? books.kind.words.cashGiven : 'Abhi diye') + (key && ` (${key})`)
  return (
    <>
      <MethodChoice view={view} />
      <Panes shares={[3, 2]} stackBelow={0}>
        <AmountField view={view} label={label} onSubmit={() => save('print')} />
        {books.settings.godam && (
          <Dropdown
            label="Maal"
            choices={placeChoices}
            value={cart.loc}
            onChange={(loc) => changeCart(counter, { loc })}
          />
        )}
      </Panes>
      <RestRow cart={cart} owed={figures.unpaid} change={figures.change} />
    </>
  )
}

function Validity({ view: { counter, cart } }: ViewProps) {
  return (
    <>
      <Dropdown
        label="Rate pakka"
        choices={validityChoices(cart.validDays)}
        value={cart.validDays}
        onChange={(validDays) => changeCart(counter, { validDays })}
      />
      <Button icon="note" label={cart.note || 'Kaam / note'} wide onPress={() => editNote(counter)} />
    </>
  )
}

function SaveButtons({ view: { isBill, isBusy, save, keyOf, options, actions } }: ViewProps) {
  const saving = { keys: keyOf('save'), isBusy, save }
  if (isBill) return <SaveBillButtons {...saving} sendKeys={keyOf('wa')} />
  return (
    <>
      <MainSaveButton label="Quotation save" {...saving} />
      <Button wide icon="delivery" label={options.quotationFreight ?? options.freight} onPress={actions.delivery} />
    </>
  )
}
