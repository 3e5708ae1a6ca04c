/*
 * Shows a party field, a party picker opened from a button and a search palette. The parties and
 * the palette entries are both derived from one list of names, and only the field's chosen party
 * is kept as state.
 */
import { useState } from 'react'
import { Button } from '../../buttons/Button.tsx'
import { findRecords } from '../../formats/matchesSearch.ts'
import { Stack } from '../../layout/Stack.tsx'
import { PartyField } from '../../pickers/PartyField.tsx'
import { pickParty } from '../../pickers/pickParty.tsx'
import { openSearchPalette } from '../../shells/openSearchPalette.tsx'

export const title = 'Pickers and search palette'
export const group = 'Lists'

const names = ['Haji Saleem', 'Nasreen Bibi', 'Rashid Hotel', 'Imran Tailors', 'Ustad Riaz', 'Malik Traders']
/**
 * The id is the name itself, which is why the state below can start from a plain name. Balances
 * are matched by position, so a new name needs a balance at the same index. They cover zero, a
 * negative, a large amount and a fraction.
 */
const parties = names.map((name, index) => ({
  id: name,
  name,
  phone: `0300-000123${index}`,
  balance: [5350, 0, -400, 1970, 86240, 0.3][index],
}))
const entries = names.map((name, index) => ({
  icon: index < 3 ? 'sales_list' : 'customers',
  title: name,
  texts: [name],
  subtitle: 'customer • lena Rs 1,970',
  group: index < 3 ? 'Bill' : 'Customer / Supplier',
  open: () => {},
}))

export function Sample() {
  const [party, setParty] = useState('Haji Saleem')
  return (
    <Stack row>
      <PartyField label="Party" parties={parties} value={party} onChange={setParty} />
      <Button
        label="Customer chunein"
        onPress={() =>
          pickParty({ title: 'Customer', parties, create: async (name, phone) => ({ id: name, name, phone }) })
        }
      />
      <Button
        label="Search"
        onPress={() =>
          openSearchPalette({
            hint: 'Bill, customer, item ya menu',
            // Matching looks at texts alone, so words found only in the subtitle or group don't
            // count.
            find: (text) => findRecords(entries, text, ({ texts }) => texts),
          })
        }
      />
    </Stack>
  )
}
