/*
 * Shows the print shop's settings as editable rows, with the data tools, the app and the account
 * beside them. useSettingRows ties each row to a key of printSettings, and the titles and details
 * are built from the same current values, so a changed setting shows in its own row and in those
 * that depend on it. The data section works on the khata instead: it counts the records and offers
 * backup, demo data and starter rates according to what the shop already holds.
 */
import { backupActions } from '#editions/shared/backup/editionBackup.tsx'
import {
  AccountSection,
  AppSection,
  DataSection,
  ProfileSection,
  SettingsPage,
} from '#editions/shared/settings/SettingsPage.tsx'
import { useSettingRows } from '#editions/shared/settings/useSettings.tsx'
import { SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { useNextBillLabel } from '../editor/useNextBillLabel.ts'
import { expenses } from '../expenses/expense.ts'
import { customers } from '../khata/customer.ts'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { orders } from '../orders/order.ts'
import { sizeUnitNames } from '../orders/orderLine.ts'
import { payments } from '../payments/payment.ts'
import { rates } from '../rates/rate.ts'
import { choicesOf } from '../recordForms.ts'
import { shortNumberText } from '../records.ts'
import { printBackup, printWorkbook } from './allData.ts'
import { demoAction, hasNoWork, loadStarterData } from './sampleData.ts'
import { printSettings } from './settings.ts'

export function PrintSettingsScreen() {
  const khata = useKhata()
  // Holds both the current values and the builders field, choice and toggle. The first argument of
  // each builder is a key of printSettings, so renaming a setting there means renaming it here.
  const rows = useSettingRows(printSettings)
  const { prefix, dueDays, tax, taxPct, terms, waMsg } = rows.settings
  const nextBill = useNextBillLabel(khata)
  // Shared by the tax switch and the tax percent row, so both show the rate in the same form. The
  // percent row appears while tax is on, and the switch then names the rate in its detail.
  const percent = `${shortNumberText(taxPct)}%`
  return (
    <SettingsPage
      subtitle="Printing press ki settings"
      beside={
        <>
          <AppSection />
          <PrintDataSection khata={khata} />
          <AccountSection />
        </>
      }
    >
      <ProfileSection rows={rows} nameLabel="Press / shop ka naam" tagline="Flex • Panaflex • Cards" />
      <SettingsSection title="Bill aur hisaab">
        {rows.field(
          'prefix',
          {
            icon: 'number',
            title: 'Invoice number',
            detail: `Agla: ${nextBill} • khud aage barhta hai`,
            value: prefix,
          },
          { label: 'Number se pehle (INV-)' },
        )}
        {rows.choice(
          'sizeUnit',
          { icon: 'size', title: 'Size ki unit', detail: 'Naye order mein pehle se ye unit' },
          choicesOf(sizeUnitNames),
        )}
        {rows.toggle('autoStock', { icon: 'roll', title: 'Order se roll khud kam ho', detail: 'Material stock auto' })}
        {rows.field(
          'dueDays',
          {
            icon: 'calendar',
            title: 'Delivery kitne din baad',
            detail: `Naye order par pehle se: ${dueDays} din`,
            value: `${dueDays} din`,
          },
          { most: 365 },
        )}
        {rows.toggle('tax', { icon: 'tax', title: 'Tax / GST', detail: tax ? `Bill par ${percent}` : 'Bill par alag' })}
        {tax &&
          rows.field(
            'taxPct',
            { icon: 'percent', title: 'Tax %', detail: 'Har naye bill par', value: percent },
            { most: 100 },
          )}
        {rows.field('terms', { icon: 'note', title: 'Bill ke neeche note', detail: terms || '—' }, { lines: 3 })}
      </SettingsSection>
      <SettingsSection title="WhatsApp">
        {rows.toggle('waReady', {
          icon: 'whatsapp',
          title: '"Order tayyar" WhatsApp message',
          detail: 'Tayyar karte waqt poochhe',
        })}
        {rows.field(
          'waMsg',
          { icon: 'message', title: 'Message likhein', detail: waMsg },
          { lines: 4, help: '{name} customer, {inv} bill number, {baqi} baqi raqam, {shop} aap ki shop' },
        )}
      </SettingsSection>
    </SettingsPage>
  )
}

/**
 * The entries of the action list may be false, which stands for an action that is not offered now.
 * Demo data waits for khata.loaded because hasNoWork counts orders: before they are read, a busy
 * shop would look empty.
 */
function PrintDataSection({ khata }: { khata: PrintKhata }) {
  // Until the khata is loaded the length would be that of an incomplete list, so a placeholder is
  // shown. Payments and expenses share one text, such as "12 / 3", or "… / …" while loading.
  // Customers are counted without this wait.
  const count = ({ length }: readonly unknown[]) => (khata.loaded ? length : '…')
  return (
    <DataSection
      counts={[
        ['Bills', count(khata.all(orders))],
        ['Customers', khata.all(customers).length],
        ['Payments / kharcha', `${count(khata.all(payments))} / ${count(khata.all(expenses))}`],
      ]}
      actions={[
        ...backupActions(khata.shop, printBackup, printWorkbook),
        khata.loaded && hasNoWork(khata) && demoAction(khata),
        khata.all(rates).length === 0 && {
          label: 'Shuru ke rates + stock',
          icon: 'rates',
          // Offered while there are no rates, but the seeding also asks for no materials. A shop
          // with materials and no rates therefore sees the action, and pressing it adds nothing
          // and says so.
          run: () => loadStarterData(khata),
        },
      ]}
    />
  )
}
