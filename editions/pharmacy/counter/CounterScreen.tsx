/*
 * Draws the sale counter, as a tab or over another page, in a wide and a phone layout. Both ways
 * in prepare a shared cart and pass it to one inner screen, where `useCounter` turns it into the
 * view that holds figures, search and actions. The layouts keep no cart data of their own: they
 * read the view and send changes back through its actions or `changeCart`. Saving goes through
 * `view.save` in both.
 */
import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { CustomerButtons, SaveBillButtons } from '#editions/shopTemplate/counter/counterControls.tsx'
import { counterKeyHints } from '#editions/shopTemplate/counter/counterKeys.ts'
import { type KeptDrafts, useKeptDraft, usePageDraft } from '#editions/shopTemplate/counter/useDraft.ts'
import { customerBalance, customerName, khataText } from '#editions/shopTemplate/parties/balances.ts'
import { methodLabel } from '#editions/shopTemplate/parties/payment.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { BillTotal } from '#kit/counter/BillTotal.tsx'
import { SplitCounter } from '#kit/counter/SplitCounter.tsx'
import { money } from '#kit/formats/money.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { usePage } from '#kit/frame/PageStack.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { KeyHintsBar } from '#kit/shortcuts/KeyHintsBar.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { counterShortcuts } from '../menu.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { type Cart, type Counter, type CounterOpening, changeCart, openCart } from './cart.ts'
import {
  CartLines,
  FoundMedicines,
  MedicineSearch,
  nextBillName,
  Payment,
  Totals,
  type ViewProps,
} from './counterParts.tsx'
import { chooseCustomer } from './saveCart.tsx'
import { type CounterView, takePrescriptionPhoto, useCounter } from './useCounter.tsx'

/**
 * Stands outside the components so that a cart outlives the tab's own mounting. The shop object is
 * the key, so each shop has its own cart, and the weak map doesn't keep a shop in memory once
 * nothing else holds it.
 */
const keptCarts: KeptDrafts<Cart> = new WeakMap()

/**
 * The empty opening matters later too: `clearCart` takes the customer from the opening, so
 * clearing this cart leaves no customer.
 */
export function CounterTab() {
  const books = usePharmacy()
  const cart = useKeptDraft(keptCarts, books.shop, openCart)
  return <CounterScreen cart={cart} opening={{}} />
}

/** A counter over another page. */
export function CounterPage({ opening }: { opening: CounterOpening }) {
  // The opening is used twice. `openCart` takes customer and lines from it now, and `clearCart`
  // reads only its customer later. Opened for customer c1 with two lines, the cart starts with
  // line keys 0 and 1; after clearing, c1 stays and the lines are gone.
  const cart = usePageDraft(() => openCart(opening))
  return <CounterScreen cart={cart} opening={opening} />
}

/**
 * `useCounter` runs above the choice of layout, so its state survives when the window crosses the
 * phone width and the other layout is mounted.
 */
function CounterScreen(props: Omit<Counter, 'books'>) {
  const view = useCounter({ ...props, books: usePharmacy() })
  return useIsPhone() ? <PhoneCounter view={view} /> : <WideCounter view={view} />
}

/**
 * An action that the view doesn't offer is falsy, and the filter at the end drops its entry. The
 * prescription photo needs no such check and can be taken before the first medicine is added.
 */
function pageActions(view: CounterView, holdLabel = 'Hold'): PageAction[] {
  const { counter, keyOf, cart, heldCount } = view
  const { hold, held, clear } = view.actions
  // Counts the stored lines, not `figures.lines`, which leaves out medicines that no longer exist.
  // A cart holding only such a line can still be held or cleared.
  const disabled = cart.lines.length === 0
  return [
    hold && { label: holdLabel, icon: 'hold', keys: keyOf('hold'), disabled, run: hold },
    held && { label: `Ruke hue bills (${heldCount})`, icon: 'sheets', keys: keyOf('held'), run: held },
    { label: 'Parchi photo', icon: 'prescription', iconOnly: true, run: () => takePrescriptionPhoto(counter) },
    clear && { label: 'Sab hatayein', icon: 'delete', iconOnly: true, disabled, run: clear },
  ].filter((action) => !!action)
}

function WideCounter({ view }: ViewProps) {
  const { counter, books, cart, figures, search, actions, keyOf } = view
  // Under a page that lies over another one, the shell shows its own bar of keys.
  const { pushed } = usePage()
  // `isDue` gets the amount without its sign, so a balance in either direction can bring up the
  // box; `khataText` gets the signed one to word it.
  const balance = cart.cust ? customerBalance(books, cart.cust) : 0
  // Only words for the subtitle. The batches themselves are picked in `cartFigures`, whose
  // allocator gets the same settings.
  const order = books.settings.fifo ? 'FIFO — pehle purana' : 'pehle naya'
  return (
    <Page
      title="Nayi Sale"
      subtitle={`${nextBillName(books)} • batch khud lagta hai (${order})`}
      actions={pageActions(view)}
      fills
      noticesAtTitle
    >
      <SplitCounter
        keys={search.cursor.area}
        search={<MedicineSearch view={view} />}
        found={<FoundMedicines view={view} />}
        party={
          <>
            <CustomerButtons
              books={books}
              cust={cart.cust}
              keys={keyOf('party')}
              onChoose={actions.party}
              onRemove={() => changeCart(counter, { cust: '' })}
            />
            <Pill tone={cart.parchi ? 'success' : 'neutral'}>
              {dotted(`${figures.lines.length} items`, cart.parchi && 'parchi dekh li')}
            </Pill>
          </>
        }
        warning={
          isDue(Math.abs(balance)) && (
            <InfoBox tone="warning" icon="ledger">
              {khataText('Pichla baqi', balance)}
            </InfoBox>
          )
        }
        totals={
          <>
            <Totals view={view} discountKey={keyOf('disc')} />
            <BillTotal label="TOTAL" amount={figures.total} />
          </>
        }
        payment={<Payment view={view} givenKey={keyOf('given')} />}
        buttons={<SaveBillButtons keys={keyOf('save')} sendKeys={keyOf('wa')} isBusy={view.isBusy} save={view.save} />}
      >
        <CartLines view={view} hint={`Bayen taraf se dawai chunein ya barcode scan karein (${keyOf('search')})`} />
      </SplitCounter>
      {!pushed && <KeyHintsBar hints={counterKeyHints(view, counterShortcuts)} />}
    </Page>
  )
}

/**
 * There is room for either the results or the cart, so typed search text replaces the cart, totals
 * and payment until it is emptied. The save buttons stay at the bottom meanwhile, as they depend
 * only on the bill having lines.
 */
function PhoneCounter({ view }: ViewProps) {
  const { counter, books, cart, figures, search, actions, save, isBusy } = view
  // Blanks alone don't count as a search. A shop without medicines shows the results even with no
  // text, since their empty state is where a first medicine is offered.
  const showsResults = search.text.trim() !== '' || books.medicines.rows.length === 0
  const hasLines = figures.lines.length > 0
  // Shared by the save buttons, so that none of them can start a second save while one is running.
  const button = { wide: true, fits: true, disabled: isBusy }
  // When udhaar is already the method, the main button saves that way and the separate one is left
  // out. `shares` must follow the number of buttons: [2, 4] for two, [2, 2, 4] for three.
  const isUdhaar = cart.method === 'udhaar'
  return (
    <Page
      title="Nayi Sale"
      subtitle={`${nextBillName(books)} • ${customerName(books, cart.cust)}`}
      actions={[
        { label: 'Customer', icon: 'user', run: () => chooseCustomer(counter) },
        { label: 'Discount %', icon: 'percent', run: () => actions.disc?.() },
        ...pageActions(view, 'Bill hold (rokein)'),
      ]}
      band={
        <div {...search.cursor.area}>
          <MedicineSearch view={view} />
        </div>
      }
      bottom={
        hasLines && (
          <Panes shares={isUdhaar ? [2, 4] : [2, 2, 4]} stackBelow={0} gap={8}>
            {!isUdhaar && <Button {...button} label="Udhaar" onPress={() => void save('view', 'udhaar')} />}
            <Button {...button} label="Print" onPress={() => void save('print')} />
            <Button
              {...button}
              kind="primary"
              label={`${methodLabel(cart.method)} ${money(figures.total)}`}
              onPress={() => void save('view')}
            />
          </Panes>
        )
      }
      noticesAtTitle
    >
      <Stack>
        {actions.held && view.heldCount > 0 && (
          <Chip icon="hold" label={`Ruke hue bills: ${view.heldCount}`} onPress={actions.held} />
        )}
        {showsResults ? (
          <Card space="none">
            <FoundMedicines view={view} />
          </Card>
        ) : (
          <div>
            <CartLines view={view} hint="Upar dawai ka naam likhein ya barcode scan karein" />
          </div>
        )}
        {hasLines && !showsResults && (
          <Card>
            <Stack>
              <Totals view={view} />
              <KeyValueRow label="Total" value={<Money amount={figures.total} />} total />
              <Payment view={view} />
            </Stack>
          </Card>
        )}
      </Stack>
    </Page>
  )
}
