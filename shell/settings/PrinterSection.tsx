/*
 * Shows the chosen printer and paper, opens the printer screen and prints a test page. The test
 * row is disabled while `isPrinting` holds. The switch for the desktop view sits here too, and
 * only for kinds whose traits include such a view.
 */
import { traitsOf } from '#core/shop/shopOptions.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { isPrinting } from '#documents/print/printing.ts'
import { printTestPage } from '#documents/print/printTestPage.ts'
import { openEntry } from '../menu/MenuEntry.ts'
import { shellEntries } from '../menu/shellEntries.ts'
import { SettingsRow } from './SettingsRow.tsx'
import { PreferenceSwitch, SettingsSection } from './SettingsSection.tsx'

export function PrinterSection() {
  const shop = useShopController()
  // The name is shown only if an address is stored with it. If either is empty the row reads
  // `Print dialog`, so a name left over without its address does not pass for a chosen printer.
  const printer = useShop(
    ({ prefs }) => (prefs.text('bt_printer_address') && prefs.text('bt_printer_name')) || 'Print dialog',
  )
  const paper = useShop(({ prefs }) => prefs.paperSize)
  const busy = useShop(isPrinting)
  const { hasDesktopView } = useShop(traitsOf)
  return (
    <SettingsSection title="Printer">
      <SettingsRow
        icon="printer"
        title="Printer"
        detail={`${printer} • ${paper}`}
        onOpen={() => openEntry(shellEntries.printer)}
      />
      <SettingsRow
        icon="sales_list"
        title="Test page print karein"
        detail="Printer aur kaghaz ki chaurai check karein"
        disabled={busy}
        onOpen={() => printTestPage(shop)}
      />
      {hasDesktopView && (
        <PreferenceSwitch
          name="pc_view_v1"
          label="Desktop view"
          detail="Bari screen aur keyboard ke liye: side menu, har tool ki key, aur aaj ka din aik page par"
        />
      )}
    </SettingsSection>
  )
}
