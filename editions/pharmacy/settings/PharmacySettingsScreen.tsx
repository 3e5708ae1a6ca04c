/*
 * Builds the settings page of a medical store from shared sections plus the rows that a pharmacy
 * adds. One set of row builders, made from the `settings` family, supplies the values and the
 * fields, choices and toggles, so a row is tied to its setting by the key passed to it. The
 * store's records feed the side column instead: the counts, the backup with its workbook sheets,
 * and the offer of demo data while the pharmacy is empty.
 */
import { dotted } from '#core/formats/texts.ts'
import { backupActions } from '#editions/shared/backup/editionBackup.tsx'
import {
  AccountSection,
  AppSection,
  DataSection,
  ProfileSection,
  SettingsPage,
} from '#editions/shared/settings/SettingsPage.tsx'
import { useSettingRows } from '#editions/shared/settings/useSettings.tsx'
import { BillRows, booksFiles, countsText, holdRow } from '#editions/shopTemplate/settings/booksSettings.tsx'
import { openEntry } from '#shell/menu/MenuEntry.ts'
import { SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { isEmptyPharmacy } from '../kind.ts'
import { entries } from '../menu.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { pharmacySheets } from './pharmacySheets.ts'
import { settings } from './settings.ts'

/**
 * 30 becomes `{ value: 30, label: '30 din pehle' }`. The default of `expiryDays`, 90, is among
 * these choices, so a new store starts on a listed one.
 */
const alertDays = [30, 60, 90, 120, 180].map((value) => ({ value, label: `${value} din pehle` }))

export function PharmacySettingsScreen() {
  // The sheets are passed on below as a function over these books, so they are built when that
  // function is called and not on each render.
  const books = usePharmacy()
  const rows = useSettingRows(settings)
  // Just the values that the row texts quote are taken out here; the toggles get their key alone.
  // An empty `dl` shows the prompt 'Likhein'. The registration number appears only beside a
  // pharmacist's name: with `pharmReg` filled and `pharmacist` empty, the row still asks for both.
  const { dl, pharmacist, pharmReg, expiryDays, orderText } = rows.settings
  // The demo entry turns into `false` once the pharmacy holds data, which takes the action out of
  // the list without a second branch.
  return (
    <SettingsPage
      subtitle="Medical store ki settings"
      beside={
        <>
          <AppSection />
          <DataSection
            counts={[
              ['Dawaiyan', countsText(books.medicines)],
              ['Bills / purchase', countsText(books.bills, books.purchases)],
              ['Customers / distributors', countsText(books.customers, books.suppliers)],
            ]}
            actions={[
              ...backupActions(books.shop, ...booksFiles(books.kind, 'Medical Store', () => pharmacySheets(books))),
              isEmptyPharmacy(books) && { label: 'Demo data', icon: 'star', run: () => openEntry(entries.demo) },
            ]}
          />
          <AccountSection />
        </>
      }
    >
      <ProfileSection rows={rows} nameLabel="Store ka naam" tagline="Dawaiyan • Surgical • Baby care" />
      <SettingsSection title="Dawai aur license">
        {rows.field('dl', {
          icon: 'certificate',
          title: 'Drug License #',
          detail: `${dl || 'Likhein'} • bill par chhapega`,
        })}
        {rows.fields(
          {
            icon: 'user',
            title: 'Pharmacist',
            detail: pharmacist ? dotted(pharmacist, pharmReg && `Reg # ${pharmReg}`) : 'Naam aur Reg #',
          },
          [
            { key: 'pharmacist', label: 'Pharmacist ka naam' },
            { key: 'pharmReg', label: 'Reg #' },
          ],
        )}
        {rows.choice(
          'expiryDays',
          { icon: 'expiry', title: 'Expiry alert', detail: 'Kitne din pehle bataye', value: `${expiryDays} din` },
          alertDays,
        )}
        {rows.toggle('fifo', {
          icon: 'medicine_stock',
          title: 'FIFO (pehle purana batch)',
          detail: 'Bill mein khud purana batch lage',
        })}
        {rows.toggle('loose', {
          icon: 'medicine_stock',
          title: 'Khuli goli bechna',
          detail: 'Patta tod kar goli-goli',
        })}
        {rows.toggle('scheduleWarn', {
          icon: 'prescription',
          title: 'Schedule dawai par parchi',
          detail: 'Antibiotic / narcotics par yaad dilaye',
        })}
        {rows.toggle('blockExpired', {
          icon: 'blocked',
          title: 'Expired dawai bechne na de',
          detail: 'Bill mein block',
        })}
        {rows.toggle('hold', holdRow)}
      </SettingsSection>
      <SettingsSection title="Bill aur WhatsApp">
        <BillRows />
        {rows.field(
          'orderText',
          { icon: 'whatsapp', title: 'Distributor order message', detail: orderText },
          { help: '{shop} ki jagah store ka naam aata hai' },
        )}
      </SettingsSection>
    </SettingsPage>
  )
}
