import { type ReactNode, useMemo, useRef, useState } from 'react'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import { cleanImei, normalizeImei, unitCategories } from '#core/serials/imeiRules.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShop } from '#core/shop/useShop.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { FieldButton } from '#kit/fields/FieldButton.tsx'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import { cameraScan } from '#kit/files/cameraScan.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { useScans } from '#kit/keyboard/useScans.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { hasSerials } from '../phoneShop.ts'

/** Whether a phone is registered for the country's networks. Laptops are not asked. */
export const PtaChips = (pta: { value: string; onChange: (pta: string) => void }) =>
  !useShop(hasSerials) && <Chips label="PTA" choices={textChoices(['PTA', 'Non-PTA'])} {...pta} />

/** A field for an IMEI, which keeps only digits, or for a serial number. */
export function ImeiField({ onChange, ...field }: TextFieldProps) {
  const serials = useShop(hasSerials)
  const take = (text: string) => onChange(serials ? text : normalizeImei(text, false).slice(0, 15))
  return (
    <TextField
      {...field}
      onChange={take}
      keys={serials ? undefined : 'numeric'}
      isPrivate
      suffix={<ScanButton onCode={take} />}
    />
  )
}

export function ScanButton({ onCode }: { onCode: (code: string) => void }) {
  const scan = async () => {
    const code = await cameraScan()
    if (code) onCode(code)
  }
  return <FieldButton icon="barcode" label="Camera se scan" mouseOnly onPress={scan} />
}

export const looksLikeImei = (code: string): boolean => /^\d{15}$/.test(code)

/** Takes one number after another. A scanned one lands here wherever the focus is. */
export function ScanLoopField({
  label,
  autoFocus,
  onNumber,
}: {
  label: string
  autoFocus?: boolean
  onNumber: (number: string) => unknown
}) {
  const serials = useShop(hasSerials)
  const [typed, setTyped] = useState('')
  const field = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  const take = (text: string) => {
    setTyped('')
    field.current?.focus()
    const number = cleanImei(text, serials)
    if (number) onNumber(number)
  }
  useScans(
    (code, isCertain) => {
      // A serial number has no fixed form, so only the speed of its keys tells it from a typed name.
      const isNumber = looksLikeImei(code) || (serials && isCertain)
      if (isNumber) take(code)
      return isNumber
    },
    { searchField: field },
  )
  return (
    <TextField
      ref={field}
      label={label}
      value={typed}
      onChange={setTyped}
      onSubmit={take}
      keys={serials ? undefined : 'numeric'}
      autoFocus={autoFocus}
      isPrivate
      suffix={
        <>
          <ScanButton onCode={take} />
          <FieldButton icon="add" label="Add" mouseOnly onPress={() => take(typed)} />
        </>
      }
    />
  )
}

export function SupplierField(field: TextFieldProps) {
  const suppliers = useShop((shop) => shop.suppliers)
  const offers = useMemo(() => suppliers.rows.map(({ name }) => name), [suppliers])
  return <TextField {...field} opensKhata offers={offers} />
}

/** Offers the models of the shop's units, and its products: a phone or laptop may stand there in any category. */
export function ModelField(field: TextFieldProps) {
  const units = useDocs(imeiUnits)
  const products = useShop((shop) => shop.products)
  const offers = useMemo(() => {
    const named = unitCategories.flatMap((category) => products.where('category', category)).map(({ name }) => name)
    return [...new Set([...named, ...units.values('model'), ...products.rows.map(({ name }) => name)])]
  }, [units, products])
  return <TextField {...field} offers={offers} />
}

/** A few chips under a small heading. */
export function ChipsField<Value>(chips: Parameters<typeof Chips<Value>>[0]) {
  return (
    <Stack gap={4}>
      <Text size="label">{chips.label}</Text>
      <Chips {...chips} />
    </Stack>
  )
}

interface ToggleProps {
  label: string
  items: readonly string[]
  value: string[]
  onChange: (chosen: string[]) => void
}

/** Chips of which any number can be on. */
export function ToggleChips({ label, items, value, onChange }: ToggleProps) {
  const toggle = (item: string) =>
    onChange(value.includes(item) ? value.filter((other) => other !== item) : [...value, item])
  return (
    <Stack gap={4}>
      <Text size="label">{label}</Text>
      <Stack row wrap gap={8}>
        {items.map((item) => (
          <Chip key={item} label={item} selected={value.includes(item)} enter="skip" onPress={() => toggle(item)} />
        ))}
      </Stack>
    </Stack>
  )
}

/** A card of fields. */
export const FormCard = ({
  children,
  ...card
}: {
  title: string
  icon: IconKey
  trailing?: ReactNode
  children: ReactNode
}) => (
  <SectionCard {...card}>
    <Stack>{children}</Stack>
  </SectionCard>
)

/** Two columns of cards, one under the other on a narrow window. */
export const Columns = ({ children: [left, right] }: { children: [ReactNode, ReactNode] }) => (
  <Panes stackBelow={820} gap={14}>
    <Stack>{left}</Stack>
    <Stack>{right}</Stack>
  </Panes>
)
