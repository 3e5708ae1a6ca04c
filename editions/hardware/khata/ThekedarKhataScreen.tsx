/*
 * Fits the shared customers screen to the hardware shop with one constant object of words, a
 * filter for thekedars and the paint shades of a customer. The object is made once, but its
 * functions are given the books or the customer when called, so they need no state of their own.
 * The action and the chips both open the shades entry for the customer.
 */
import type { CustomerPages } from '#editions/shopTemplate/parties/CustomerPages.ts'
import { CustomersScreen } from '#editions/shopTemplate/parties/CustomersScreen.tsx'
import type { TradeCustomer } from '#editions/shopTemplate/parties/party.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { type EntryProps, openEntry } from '#shell/menu/MenuEntry.ts'
import type { HardwareStore } from '../kind.ts'
import { entries } from '../menu.ts'
import { shadeDisplayName } from '../shades/shade.ts'

const openShades = ({ uid }: TradeCustomer) => openEntry(entries.shade, { sub: 'cust', recordId: uid })

const pages: CustomerPages = {
  words: {
    title: 'Thekedar / Udhaar',
    phoneTitle: 'Thekedar / Udhaar',
    subtitle: 'Site-wise udhaar, limit, wasooli',
    searchHint: 'Naam, phone ya site',
    exportTitle: 'Thekedar / Udhaar',
    newTitle: 'Naya customer / thekedar',
    nameLabel: 'Naam (jaise Riaz Builders)',
    sitesLabel: 'Sites (comma se alag: Plot 45, Canal View)',
    sites: 'Sites',
    oldest: '60+ din',
  },
  tones: { thekedar: 'orange' },
  column: { label: 'Sites', text: ({ sites }) => sites.join(', ') },
  rowDetail: ({ sites: { length } }) => (length === 0 ? '' : `${length} ${length === 1 ? 'site' : 'sites'}`),
  exported: [],
  // `filter` has to be the same text as the filter's `value` below, so that the figure can point
  // to it.
  figure: ({ customers }) => ({
    icon: 'thekedar',
    label: 'Thekedar',
    value: customers.where('kind', 'thekedar').length,
    filter: 'thekedar',
  }),
  filters: () => ({ kinds: [{ value: 'thekedar', label: 'Thekedar', keeps: ({ kind }) => kind === 'thekedar' }] }),
  actions: ({ settings }: HardwareStore, customer) =>
    settings.shadeCards ? [{ label: 'Paint shades', icon: 'paint_shade', run: () => openShades(customer) }] : [],
  info(books: HardwareStore, customer) {
    // Saved shades are shown without asking for the `shadeCards` setting, which governs the action
    // alone. With none saved, the heading is left out too.
    const saved = books.shades.where('cust', customer.uid)
    if (saved.length === 0) return null
    return (
      <>
        <SectionTitle>Paint shades</SectionTitle>
        <Stack row wrap gap={8}>
          {saved.map((shade) => (
            <Chip
              key={shade.uid}
              label={shadeDisplayName(shade)}
              swatch={shade.color}
              onPress={() => openShades(customer)}
            />
          ))}
        </Stack>
      </>
    )
  },
}

export const ThekedarKhataScreen = (props: EntryProps) => <CustomersScreen pages={pages} {...props} />
