/*
 * Builds the settings page of a trade shop and two groups of stock rows that can stand in a kind's
 * own sections. The components take the store from `useTrade`, and the editable rows come from
 * `useSettingRows` on the settings family of the shop's kind, so the values shown and the fields
 * offered belong to the same document. The page passes the store's lists to `countsText` and the
 * `sheets` function to `booksFiles`, whose results go on to the data section. The units row edits
 * nothing: it derives its list from the items and opens a sheet with the details.
 */
import type { ReactNode } from 'react'
import type { WorksheetSpec } from '#documents/workbook/writeWorksheetXml.ts'
import { backupActions } from '#editions/shared/backup/editionBackup.tsx'
import {
  AccountSection,
  AppSection,
  DataSection,
  ProfileSection,
  SettingsPage,
} from '#editions/shared/settings/SettingsPage.tsx'
import { useSettingRows } from '#editions/shared/settings/useSettings.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { useMenu } from '#shell/menu/useMenu.ts'
import { SettingsRow } from '#shell/settings/SettingsRow.tsx'
import { SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { isEmptyShop } from '../dashboard/TradeDashboard.tsx'
import { allUnits } from '../items/item.ts'
import { useScreens, useTrade } from '../useBooks.ts'
import { BillRows, booksFiles, countsText } from './booksSettings.tsx'

interface Props {
  /** "Auto Parts": names the backup, and without its blank the workbook */
  name: string
  subtitle: string
  /** an example of a tagline */
  tagline: string
  /**
   * Passed on uncalled, so drawing the page does not build the workbook's rows.
   */
  sheets: () => WorksheetSpec[]
  /** the kind's own sections */
  children: ReactNode
}

/**
 * The kind's own sections land between the profile and the section on bills and quotations.
 */
export function TradeSettingsPage({ name, subtitle, tagline, sheets, children }: Props) {
  const books = useTrade()
  const rows = useSettingRows(books.kind.families.settings)
  const { entries } = useScreens()
  // Both conditions are needed: the menu must hold the demo entry and the shop must still be
  // empty. Otherwise this is false, and the false stays in the list of actions in place of the
  // demo action.
  const offersDemo = useMenu().has(entries.demo) && isEmptyShop(books)
  // `quoteDays` falls back to 7 when it is missing and is declared within 1 to 90. An emptied
  // `quoteNote` shows a dash in its row.
  const { quoteDays, quoteNote } = rows.settings
  // The counts hand over whole lists, not lengths, because `countsText` needs to see whether each
  // one is loaded. `booksFiles` gives a pair, spread into the two arguments after the shop: first
  // the backup, then the workbook.
  return (
    <SettingsPage
      subtitle={subtitle}
      beside={
        <>
          <AppSection />
          <DataSection
            counts={[
              [books.kind.words.items, countsText(books.items)],
              ['Bills / quotations / purchase', countsText(books.bills, books.quotations, books.purchases)],
              ['Customers / suppliers', countsText(books.customers, books.suppliers)],
            ]}
            actions={[
              ...backupActions(books.shop, ...booksFiles(books.kind, name, sheets)),
              offersDemo && { label: 'Demo data', icon: 'star', run: () => openEntry(entries.demo) },
            ]}
          />
          <AccountSection />
        </>
      }
    >
      <ProfileSection rows={rows} tagline={tagline} more={[{ key: 'owner', label: 'Maalik ka naam' }]} />
      {children}
      <SettingsSection title="Bill aur quotation">
        <BillRows />
        {rows.field('quoteDays', {
          icon: 'calendar',
          title: 'Quotation kitne din valid',
          detail: 'Rate pakka rehne ke din',
          value: `${quoteDays} din`,
        })}
        {rows.field(
          'quoteNote',
          { icon: 'quotation', title: 'Quotation note', detail: quoteNote || '—' },
          { help: '{date} ki jagah aakhri tareekh chhapti hai' },
        )}
      </SettingsSection>
    </SettingsPage>
  )
}

interface StockRowsProps {
  /** the titles of the rows about rates and about the limit, and what stands under the latter */
  rates: string
  /**
   * Title and detail stand on the row itself; the question goes separately to `rows.choice` as its
   * last argument.
   */
  limit: readonly [title: string, detail: string, question: string]
}

/** Rates by party kind, the godam, and the udhaar limit. */
export function RateGodamLimitRows({ rates, limit: [title, detail, question] }: StockRowsProps) {
  const rows = useSettingRows(useTrade().kind.families.settings)
  // Zero means no limit. It is falsy, so its choice is labelled 'Koi limit nahi' instead of an
  // amount of 0, and the row shows 'Nahi' for it.
  const limits = [100_000, 200_000, 300_000, 500_000, 1_000_000, 0]
  const choices = limits.map((value) => ({ value, label: value ? money(value) : 'Koi limit nahi' }))
  // The saved number. The prop of the same name was taken apart into its three texts above, which
  // leaves the name free here.
  const { limit } = rows.settings
  return (
    <>
      {rows.toggle('rate3', { icon: 'rates', title: rates, detail: 'Customer ke hisaab se khud lage' })}
      {rows.toggle('godam', {
        icon: 'warehouse',
        title: 'Godam + dukaan stock alag',
        detail: 'Godam • shift ka record',
      })}
      {rows.choice(
        'limit',
        { icon: 'limit', title, detail, value: limit > 0 ? money(limit) : 'Nahi' },
        choices,
        question,
      )}
    </>
  )
}

/** Tells which units the shop's items are counted in, category by category. */
export function UnitsRow({ examples }: { examples: string }) {
  const books = useTrade()
  // The Set drops repeated names and keeps the order in which they first occur: items with the
  // units Pcs, Box and then Pcs, Carton give Pcs, Box, Carton.
  const unitsOf = (items: typeof books.items.rows) => [
    ...new Set(items.flatMap((item) => allUnits(item).map(({ n }) => n))),
  ]
  // Units of the whole shop, each counted once. The lists by category can add up to more, since
  // two categories may share a unit.
  const units = unitsOf(books.items.rows)
  const show = () =>
    openSheet({
      title: 'Units aur conversion',
      subtitle: `Har ${books.kind.words.item.toLowerCase()} ki units us ke form mein lagti hain; stock sab se chhoti unit mein gina jata hai.`,
      width: 560,
      // A category without items joins to an empty text and so shows a dash. These lists are
      // worked out when the content is drawn, while `units` below them comes from the render in
      // which the row was pressed.
      content: () => (
        <Stack>
          <div>
            {books.kind.categories.map(({ key, icon, label }) => (
              <KeyValueRow
                key={key}
                icon={icon}
                label={label}
                value={unitsOf(books.items.where('cat', key)).join(', ') || '—'}
              />
            ))}
          </div>
          <Text>Aap ki dukaan mein {units.length} units istemal ho rahe hain</Text>
          <Stack row wrap gap={4}>
            {units.map((unit) => (
              <Pill key={unit}>{unit}</Pill>
            ))}
          </Stack>
        </Stack>
      ),
    })
  return (
    <SettingsRow
      icon="size"
      title="Units aur conversion"
      detail={examples}
      value={`${units.length} units`}
      onOpen={show}
    />
  )
}
