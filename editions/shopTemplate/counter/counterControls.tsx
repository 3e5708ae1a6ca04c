import { Button } from '#kit/buttons/Button.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { SearchField } from '#kit/fields/SearchField.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { KeyCap } from '#kit/shortcuts/KeyCap.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import type { BooksStore } from '../BooksStore.ts'
import { customerName } from '../parties/balances.ts'
import type { SaveMode } from './afterSave.tsx'
import type { useCounterSearch } from './useCounterSearch.ts'

// The controls that every kind's counter has, whatever its cart is like.

type Search = Pick<ReturnType<typeof useCounterSearch>, 'field' | 'text' | 'setText' | 'submit' | 'scan'>

export function CounterSearchField({ search, hint }: { search: Search; hint: string }) {
  return (
    <SearchField
      ref={search.field}
      label={hint}
      value={search.text}
      onChange={search.setText}
      onSubmit={search.submit}
      suffix={!search.text && <FieldButton icon="barcode" label="Scan" mouseOnly onPress={search.scan} />}
      autoFocus={!useIsPhone() && hasKeyboard()}
    />
  )
}

interface NothingProps {
  search: Pick<ReturnType<typeof useCounterSearch>, 'addNew'>
  title: string
  newLabel: string
}

/** Stands in place of the results, with the way to enter what the customer wants. */
export const NothingFound = ({ search: { addNew }, title, newLabel }: NothingProps) => (
  <EmptyState icon="search" title={title} action={addNew && <Button icon="add" label={newLabel} onPress={addNew} />} />
)

interface CustomerProps {
  books: BooksStore
  cust: string
  keys: string
  onChoose?: () => unknown
  onRemove: () => void
}

export function CustomerButtons({ books, cust, keys, onChoose, onRemove }: CustomerProps) {
  return (
    <>
      <Button
        size="small"
        icon="user"
        label={customerName(books, cust)}
        end={<KeyCap keys={keys} />}
        onPress={onChoose}
      />
      {cust && <Button size="small" icon="close" iconOnly label="Customer hatayein" onPress={onRemove} />}
    </>
  )
}

interface RestProps {
  cart: { method: string; lines: readonly unknown[]; changeBefore: number }
  owed: number
  change: number
}

/**
 * What is left of a bill: `owed` goes into the khata on udhaar, otherwise `change` is handed back. Until the next item
 * comes, it is the change of the bill before.
 */
export function RestRow({ cart, owed, change }: RestProps) {
  const isBefore = cart.lines.length === 0 && cart.changeBefore > 0
  const isUdhaar = cart.method === 'udhaar' && change === 0 && !isBefore
  return (
    <KeyValueRow
      label={isUdhaar ? 'Khate mein' : 'Wapas'}
      value={<Money amount={isUdhaar ? owed : isBefore ? cart.changeBefore : change} />}
      tone={isUdhaar ? 'danger' : 'success'}
      total
    />
  )
}

export function WithKey({ label, keys }: { label: string; keys: string }) {
  return (
    <Stack row gap={4} align="center">
      {label}
      <KeyCap keys={keys} />
    </Stack>
  )
}

interface SaveProps {
  keys: string
  isBusy: boolean
  save: (mode: SaveMode) => unknown
}

export function MainSaveButton({ label, keys, isBusy, save }: SaveProps & { label: string }) {
  return (
    <Button
      kind="primary"
      size="checkout"
      wide
      fits
      label={label}
      end={<KeyCap keys={keys} light />}
      disabled={isBusy}
      onPress={() => void save('print')}
    />
  )
}

export function SaveBillButtons({ sendKeys, ...props }: SaveProps & { sendKeys: string }) {
  const { isBusy, save } = props
  return (
    <>
      <MainSaveButton label="Save + Print" {...props} />
      <Button
        kind="send"
        wide
        icon="whatsapp"
        label="WhatsApp"
        end={<KeyCap keys={sendKeys} />}
        disabled={isBusy}
        onPress={() => void save('wa')}
      />
      <Button wide icon="save" label="Save" disabled={isBusy} onPress={() => void save('plain')} />
    </>
  )
}
