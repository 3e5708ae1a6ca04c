import { useMemo } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { sameName } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import type { FieldProps } from '#kit/fields/FieldFrame.tsx'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import { PartyField } from '#kit/pickers/PartyField.tsx'
import type { Party as PickerOption } from '#kit/pickers/pickParty.tsx'
import { agencyCalls } from '../access/agency.ts'
import { parties } from './party.ts'
import { partyPickerOptions, supplierOptionPrefix, supplierPickerOptions } from './pickerOptions.ts'
import { suppliers } from './supplier.ts'

interface Props extends FieldProps {
  /** the id of the chosen one; empty for none */
  value: string
  onChange: (id: string) => void
  /** faint text while none is chosen */
  hint?: string
  autoFocus?: boolean
}

/** A field that opens a search over the options. */
export const OptionPicker = ({ options, hint, ...field }: Props & { options: readonly PickerOption[] }) => (
  <PartyField
    {...field}
    parties={options}
    placeholder={hint}
    hint="Search — naam, sheher ya phone…"
    none="Kuch nahi mila."
    countText={(count) => `${count} entries — type kar ke search karein`}
  />
)

/** An agent, customer or walk-in. With `withSuppliers` a supplier can be chosen too, and becomes a party by that. */
export function PartyPicker({ withSuppliers, onChange, ...field }: Props & { withSuppliers?: boolean }) {
  const shop = useShopController()
  const options = useOptions(withSuppliers ? partiesAndSuppliers : partyPickerOptions)
  async function choose(id: string) {
    if (!id.startsWith(supplierOptionPrefix)) return onChange(id)
    onChange(accepted(await agencyCalls(shop).addClientForSupplier(id.slice(supplierOptionPrefix.length))))
  }
  return <OptionPicker hint="-- Party select karein --" {...field} options={options} onChange={choose} />
}

export function SupplierPicker(field: Props) {
  const options = useOptions(supplierPickerOptions)
  return <OptionPicker hint="-- Supplier select karein --" {...field} options={options} />
}

/** The name of somebody who may have no account yet. Enter takes the known party that is meant. */
export function NewPartyField({ onKnown, ...field }: TextFieldProps & { onKnown?: (id: string) => void }) {
  const options = useOptions(partyPickerOptions)
  const offers = useMemo(() => options.map(({ name, detail }) => ({ text: name, detail, icon: 'user' })), [options])
  const leave = () => {
    const named = options.filter(({ name }) => sameName(name, field.value))
    if (named.length === 1) onKnown?.(named[0].id)
  }
  return <TextField {...field} opensKhata offers={offers} onLeave={leave} />
}

const partiesAndSuppliers = (shop: ShopController) => partyPickerOptions(shop, true)

function useOptions(list: (shop: ShopController) => PickerOption[]): PickerOption[] {
  const shop = useShopController()
  const [clients, vendors] = [useDocs(parties), useDocs(suppliers)]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the options read both lists through the shop
  return useMemo(() => list(shop), [list, shop, clients, vendors])
}
