/*
 * Shows the auto parts settings and opens the forms that change the longer ones. The rows read
 * from and write to the settings family through useSettingRows, while salesmen and GST go through
 * forms that copy the stored values into text fields and turn them back into numbers on saving.
 * Both forms end in updateSettings, and what refusalOf makes of its answer is handed back to the
 * form. The workbook sheets are passed as a function, so the records are gathered only when it is
 * called.
 */
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { refusalOf } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { settingsOf, updateSettings } from '#editions/shared/settings/settingsDocument.ts'
import { useSettingRows } from '#editions/shared/settings/useSettings.tsx'
import { RateGodamLimitRows, TradeSettingsPage, UnitsRow } from '#editions/shopTemplate/settings/TradeSettingsPage.tsx'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { Switch } from '#kit/buttons/Switch.tsx'
import { RowTable } from '#kit/data/RowTable.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'
import { SettingsRow } from '#shell/settings/SettingsRow.tsx'
import { SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { type AutoPartsStore, autoParts } from '../kind.ts'
import { setStaffPin } from '../staffPin/staffPin.tsx'
import { autoPartsSheets } from './autoPartsSheets.ts'
import { modeLabels } from './settings.ts'

/**
 * The labels come from settings.ts, so the choice here and other users of modeLabels show the same
 * words.
 */
const modes = (['retail', 'dealer', 'both'] as const).map((value) => ({ value, label: modeLabels[value] }))
const deadDayChoices = [60, 90, 180, 270, 365].map((value) => ({ value, label: `${value} din` }))
const byCommas = { help: 'Comma se alag karein' }

/**
 * The mode decides which rows appear: `dealer` and `both` show dealer rates, salesmen and cargo,
 * `retail` leaves them out. Leaving them out only hides them; the stored lists stay and show again
 * when the mode changes back.
 */
export function AutoPartsSettingsScreen() {
  const books = useBooks<typeof autoParts>()
  const rows = useSettingRows(autoParts.families.settings)
  const { mode, brands, deadDays, salesmen, cargo, gst, gstPct, ntn, pin } = rows.settings
  const hasDealers = mode !== 'retail'
  return (
    <TradeSettingsPage
      name="Auto Parts"
      subtitle="Auto parts dukaan ki settings"
      tagline="Genuine • Japan • Taiwan parts • Wholesale & Retail"
      sheets={() => autoPartsSheets(books)}
    >
      <SettingsSection title="Auto Parts">
        {rows.choice(
          'mode',
          { icon: 'store', title: 'Dukaan ki qisam', detail: 'Choti dukaan • Bara dealer • Dono (menu isi hisaab se)' },
          modes,
        )}
        <UnitsRow examples="Pc, set, dzn, ctn, litre, can" />
        <RateGodamLimitRows
          rates={`Rate (retail / mechanic / wholesale${hasDealers ? ' / dealer' : ''})`}
          limit={['Udhaar limit (default)', 'Limit se upar ho to bill par warning', 'Udhaar limit (default)']}
        />
        {rows.field('brands', { icon: 'warranty', title: 'Brands', detail: brands.join(', ') }, byCommas)}
        {rows.choice(
          'deadDays',
          {
            icon: 'pending',
            title: 'Dead stock',
            detail: 'Itne din se na bika to dead stock',
            value: `${deadDays} din`,
          },
          deadDayChoices,
          'Dead stock kitne din baad',
        )}
        {hasDealers && (
          <SettingsRow
            icon="commission"
            title="Salesman / order booker"
            detail={salesmen.map(({ n, pct }) => `${n} (${pct}%)`).join(', ') || 'Commission % ke sath'}
            value={String(salesmen.length)}
            onOpen={() => editSalesmen(books)}
          />
        )}
        {hasDealers &&
          rows.field(
            'cargo',
            { icon: 'delivery', title: 'Cargo / bilty companies', detail: cargo.join(', ') },
            byCommas,
          )}
        <SettingsRow
          icon="tax"
          title="GST / sales tax"
          detail={gst ? dotted(`${gstPct}%`, ntn && `NTN ${ntn}`) : 'Band'}
          value={gst ? 'On' : 'Off'}
          onOpen={() => editGst(books)}
        />
        <SettingsRow
          icon="lock"
          title="Staff PIN lock"
          detail={pin ? 'Laga hua • laagat chhupi' : 'Laagat / profit staff se chhupayein'}
          value={pin ? 'On' : 'Off'}
          onOpen={() => setStaffPin(books.shop)}
        />
      </SettingsSection>
    </TradeSettingsPage>
  )
}

/**
 * The settings are taken when the form opens and stay as they were then, which gives save a
 * starting point to compare with.
 */
function editSalesmen({ shop, settings }: AutoPartsStore) {
  // The percent is text while it is typed, so a half-typed number is not forced into a value; save
  // turns it back with numberIn.
  const blank = () => ({ n: '', p: '', pct: '' })
  const stored = settings.salesmen.map(({ n, p, pct }) => ({ n, p, pct: String(pct) }))
  return openForm({
    title: 'Salesman / order booker',
    subtitle: 'Bill par salesman chunein — commission khud banta hai (Reports → Salesman commission).',
    width: 780,
    values: { rows: stored.length > 0 ? stored : [blank()] },
    // The form opens with one blank row when there are no salesmen, yet all rows may be removed,
    // which is how the list is emptied.
    fields: ({ values, set }) => (
      <RowTable
        noun="Salesman"
        fields={[
          { key: 'n', label: 'Naam', flex: 4 },
          { key: 'p', label: 'Phone', flex: 4 },
          { key: 'pct', label: '%', kind: 'number', flex: 2 },
        ]}
        rows={values.rows}
        onChange={(rows) => set({ rows })}
        blank={blank}
        atLeast={0}
      />
    ),
    // Rows without a name are dropped after trimming, even if they hold a phone or a percent. So
    // the blank row of an empty list is never stored.
    save: async ({ rows }) => {
      const salesmen = rows
        .map(({ n, p, pct }) => ({ n: n.trim(), p: p.trim(), pct: numberIn(pct) }))
        .filter(({ n }) => n)
      const { families } = autoParts
      // Three lists meet here: the typed one, the one the form opened with, and the one stored at
      // this moment. Without the last two, saving would simply replace what was stored while the
      // form was open.
      const all = withNewer(salesmen, settings.salesmen, settingsOf(shop, families.settings).salesmen)
      return refusalOf(await updateSettings(shop, families.settings, { salesmen: all }))
    },
  })
}

/**
 * The percent and NTN can be edited while the switch is off, and they are saved with it, so
 * turning GST on later finds them again.
 */
function editGst({ shop, settings }: AutoPartsStore) {
  return openForm({
    title: 'GST / sales tax',
    icon: 'tax',
    width: 400,
    values: { gst: settings.gst, percent: String(settings.gstPct), ntn: settings.ntn },
    fields: ({ values, set }) => (
      <>
        <Switch
          label="Bill par GST lagayein"
          detail="Discount ke baad ki raqam par"
          on={values.gst}
          onChange={(gst) => set({ gst })}
        />
        <NumberField label="GST %" value={values.percent} onChange={(percent) => set({ percent })} />
        <TextField label="NTN / STRN (bill par)" value={values.ntn} onChange={(ntn) => set({ ntn })} />
      </>
    ),
    save: async ({ gst, percent, ntn }) => {
      // All three values go out in one update, so the switch never changes without its percent. An
      // NTN of spaces becomes empty, and the settings row then leaves it out. The settings field
      // declares a range of 0 to 30 for the percent.
      const values = { gst, gstPct: numberIn(percent), ntn: ntn.trim() }
      return refusalOf(await updateSettings(shop, autoParts.families.settings, values))
    },
  })
}
