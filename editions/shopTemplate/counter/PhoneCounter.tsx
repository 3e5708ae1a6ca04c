import { quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { useMenu } from '#shell/menu/useMenu.ts'
import { partyKindOf } from '../items/rates.ts'
import { customerName, khataText } from '../parties/balances.ts'
import { otherPlace, placeLabel } from '../stock/stockMove.ts'
import { changeCart } from './Counter.ts'
import { withoutParty } from './cart.ts'
import { chooseValidity, editNote, inCurrency } from './counterDialogs.tsx'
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

export function PhoneCounter({ view }: ViewProps) {
  const { books, cart, figures, search } = view
  const isSearching = search.text.trim() !== ''
  const hasLines = figures.lines.length > 0
  const rate = cart.rate === 'retail' ? '' : ` (${partyKindOf(books.kind, cart.rate).label.toLowerCase()})`
  return (
    <Page
      title={counterTitle(view)}
      subtitle={`${documentName(view)} • ${customerName(books, cart.cust)}${rate}`}
      actions={usePageActions(view)}
      band={
        <div {...search.cursor.area}>
          <ItemSearchField view={view} />
        </div>
      }
      bottom={hasLines && <Foot view={view} />}
      noticesAtTitle
    >
      <Stack>
        {!isSearching && <RateChoice view={view} wide />}
        {!isSearching && <PartyCard view={view} />}
        {isSearching || !hasLines ? (
          <>
            {!isSearching && (
              <Text size="label">Neeche se chunein, upar likh kar dhoondein ya barcode scan karein.</Text>
            )}
            <CategoryChips view={view} />
            <Card space="none">
              <FoundItems view={view} />
            </Card>
          </>
        ) : (
          <>
            <div>
              <CartLines view={view} />
            </div>
            <Totals view={view} />
            <Extras view={view} />
            {view.isBill && <Payment view={view} />}
          </>
        )}
      </Stack>
    </Page>
  )
}

function usePageActions({ counter, actions, cart, heldCount }: CounterView): PageAction[] {
  const { tool } = counter.screens.counter ?? {}
  const tools = useMenu().commands(tool ? [tool] : [])
  const hasLines = cart.lines.length > 0
  const { party, hold, held, quote, clear } = actions
  return [
    party && { label: 'Customer', icon: 'user', run: party },
    hasLines && hold && { label: 'Bill hold (rokein)', icon: 'hold', run: hold },
    heldCount > 0 && held && { label: `Ruke hue bills (${heldCount})`, icon: 'sheets', run: held },
    hasLines && quote && { label: 'Quotation banayein', icon: 'quotation', run: quote },
    hasLines && clear && { label: 'Sab hatayein', icon: 'delete', run: clear },
    ...tools.map(({ label, icon, open }) => ({ label, icon, run: open })),
  ].filter((action) => !!action)
}

function PartyCard({ view: { counter, books, cart, figures, options, actions } }: ViewProps) {
  const { site, chooseParty } = books.kind.words
  const name = customerName(books, cart.cust)
  const details = dotted(
    cart.site && `${site}: ${cart.site}`,
    cart.salesman && `Salesman ${cart.salesman}`,
    isDue(Math.abs(figures.balance)) && khataText('Pichla baqi', figures.balance),
    !cart.cust && chooseParty,
  )
  return (
    <Stack row gap={8} align="center">
      <Card space="small" grow onOpen={actions.party}>
        <Stack row gap={8} align="center">
          <Avatar name={name} size={32} />
          <TwoLineText title={name} sub={details} wrapsSub />
        </Stack>
      </Card>
      <Button icon={options.siteIcon ?? 'map'} iconOnly label={site} onPress={actions.site} />
      {cart.cust && (
        <Button icon="close" iconOnly label="Customer hatayein" onPress={() => counter.cart.set(withoutParty(cart))} />
      )}
    </Stack>
  )
}

function Totals({ view }: ViewProps) {
  const { books, cart, figures, options } = view
  const freight = books.kind.words.freight + (cart.withDelivery ? ` (${options.delivery?.[1]})` : '')
  return (
    <Card>
      <KeyValueRow label={`${linesText(view)} (Subtotal)`} value={<Money amount={figures.subtotal} />} />
      {figures.disc > 0 && (
        <KeyValueRow label={discountLabel(view)} value={<Money amount={figures.disc} sign="−" />} tone="danger" />
      )}
      {(cart.delivery > 0 || cart.withDelivery) && (
        <KeyValueRow label={freight} value={<Money amount={cart.delivery} />} />
      )}
      {figures.tax > 0 && <KeyValueRow label={`GST ${options.gstPercent}%`} value={<Money amount={figures.tax} />} />}
    </Card>
  )
}

function Extras({ view: { counter, books, cart, figures, options, isBill, actions } }: ViewProps) {
  const { gstPercent, salesmen = [] } = options
  return (
    <Stack row gap={8} wrap>
      <Chip icon="percent" label="Discount" selected={figures.disc > 0} onPress={() => actions.disc?.()} />
      {!isBill && (
        <Chip
          icon="delivery"
          label={books.kind.words.freight}
          selected={cart.delivery > 0}
          onPress={() => actions.delivery?.()}
        />
      )}
      {isBill && salesmen.length > 0 && (
        <Chip
          icon="staff"
          label={cart.salesman || 'Salesman'}
          selected={!!cart.salesman}
          onPress={() => actions.salesman?.()}
        />
      )}
      {isBill && gstPercent !== undefined && (
        <Chip
          label={`GST ${quantityText(gstPercent)}%`}
          selected={cart.withGst}
          onPress={() => changeCart(counter, { withGst: !cart.withGst })}
        />
      )}
      {isBill && books.settings.godam && (
        <Chip
          icon="warehouse"
          label={`${placeLabel(cart.loc)} se`}
          onPress={() => changeCart(counter, { loc: otherPlace(cart.loc) })}
        />
      )}
      {!isBill && (
        <Chip icon="calendar" label={`${cart.validDays} din valid`} onPress={() => chooseValidity(counter)} />
      )}
      <Chip icon="note" label={cart.note || 'Note'} selected={!!cart.note} onPress={() => editNote(counter)} />
    </Stack>
  )
}

function Payment({ view }: ViewProps) {
  const { cart, figures } = view
  const isUdhaar = cart.method === 'udhaar'
  return (
    <Card>
      <Stack>
        <MethodChoice view={view} />
        {cart.method === 'cash' && <AmountField view={view} label={inCurrency('Customer ne diye')} />}
        {isUdhaar && <AmountField view={view} label="Abhi kitne diye (baqi khate mein)" />}
        {figures.change > 0 && (
          <KeyValueRow label="Wapas dein" value={<Money amount={figures.change} />} tone="success" />
        )}
        {isUdhaar && cart.cust && (
          <KeyValueRow
            label={figures.balanceAfter < 0 ? 'Advance bache ga' : 'Kul baqi ho jaye ga'}
            value={<Money amount={Math.abs(figures.balanceAfter)} />}
            tone={figures.balanceAfter < 0 ? 'success' : 'danger'}
          />
        )}
      </Stack>
    </Card>
  )
}

/** The total stays in sight with its buttons, however long the bill. */
function Foot({ view }: ViewProps) {
  return (
    <Panes shares={[1, 3]} stackBelow={560} gap={6}>
      <KeyValueRow
        label="Total"
        value={
          <Text as="span" size="title">
            <Money amount={view.figures.total} />
          </Text>
        }
      />
      <SaveBar view={view} />
    </Panes>
  )
}

function SaveBar({ view: { cart, options, isBill, isBusy, actions, save } }: ViewProps) {
  const marked = (isOn: boolean) => (isOn ? 'check' : undefined)
  const saveLabel = cart.method === 'udhaar' ? 'Save' : 'Cash / Save'
  return (
    <Panes shares={isBill ? [3, 3, 4] : [1, 2]} stackBelow={0} gap={8}>
      {isBill && <Button wide fits label="Udhaar" icon={marked(cart.method === 'udhaar')} onPress={actions.udhaar} />}
      <Button
        wide
        fits
        label={(!isBill && options.quotationFreight) || options.freight}
        icon={marked(cart.delivery > 0 || cart.withDelivery)}
        onPress={actions.delivery}
      />
      <Button
        wide
        fits
        kind="primary"
        label={isBill ? saveLabel : 'Quotation save'}
        disabled={isBusy}
        onPress={() => void save('view')}
      />
    </Panes>
  )
}
