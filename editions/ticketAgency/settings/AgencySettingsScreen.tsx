/*
 * Builds the agency's settings page out of sections that each read what they need from useAgency.
 * The forms keep what is typed as text in local state and convert it only on saving. Changes go
 * through agencyCalls(shop).updateAgencyProfile together with a text for the activity log, then
 * through accepted, and only then is a notice shown. The profile is the MD's to change: others see
 * the forms with the save button disabled, and the operation itself asks for the MD again. The
 * backup section starts file, workbook and demo actions that live elsewhere.
 */
import { useMemo, useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { accepted, refuse } from '#core/database/refusal.ts'
import { say } from '#core/formats/say.ts'
import { trimmed } from '#core/formats/texts.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { binder } from '#editions/shared/airTickets/ticketFields.tsx'
import { restoreBackupFile } from '#editions/shared/backup/editionBackup.tsx'
import { addDemo } from '#editions/shared/settings/demoActions.ts'
import { AppSection, DataSection, SettingsPage } from '#editions/shared/settings/SettingsPage.tsx'
import { useAlertsSheet } from '#editions/shared/shell/KindShell.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { moneyIn, numberProblem, wholeIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Text } from '#kit/typography/Text.tsx'
import { LogoTile } from '#shell/settings/LogoTile.tsx'
import { SettingsRow } from '#shell/settings/SettingsRow.tsx'
import { PreferenceSwitch, SettingsControl, SettingsSection } from '#shell/settings/SettingsSection.tsx'
import { activities } from '../activity/activity.ts'
import { alertsKey } from '../activity/othersActivity.tsx'
import { agencyCalls, companyOf, useAgency } from '../agency.ts'
import { paymentModes } from '../ledger/entries.ts'
import { cashByMode } from '../ledger/periodFigures.ts'
import { check } from '../ledger/stored.ts'
import { openRecycleBin } from '../pages.tsx'
import { recycleBinEntries } from '../recycleBin/RecycleBinScreen.tsx'
import { MyAccountSection, ProfitVisibilitySection, SectionNote, UsersSection } from '../staff/accountSections.tsx'
import { agencyBackup, exportAgencyWorkbook, writeAgencyBackup } from './agencyBackup.ts'
import { speaksEnglish, usualCreditDays } from './profile.ts'

/**
 * Lays out the page for everyone; the MD's role is used here only to tell AppSection whether it is
 * shown to staff. Limits on editing belong to the single sections.
 */
export function AgencySettingsScreen() {
  const { isMd } = useAgency()
  const alerts = useAlertsSheet()
  return (
    <SettingsPage
      subtitle={say(
        'Company profile, accounts, users, sync and backup',
        'Company profile, accounts, users, sync aur backup',
      )}
      beside={
        <>
          <ProfitVisibilitySection />
          <UsersSection />
          <BackupSection />
          <AppSection forStaff={!isMd}>
            <PreferenceSwitch
              name={alertsKey}
              label="Notifications"
              detail={say(
                "Alerts for overdue, due today and other devices' activity (inside the app)",
                'Overdue, aaj due aur doosre device ki activity ka alert (app ke andar)',
              )}
              usual
            />
            <SettingsRow icon="bell" title={say('View alerts', 'Alerts dekhein')} onOpen={alerts.open} />
          </AppSection>
        </>
      }
    >
      <LanguageSection />
      <MyAccountSection />
      <CompanySection />
      <OpeningBalancesSection />
    </SettingsPage>
  )
}

/**
 * A function and not a constant, so that the text follows the language in use when it is shown.
 */
const onlyMd = () => say('Only MD can change this', 'Sirf MD badal sakta hai')

const languages = [
  { value: 'en', label: 'English' },
  { value: 'ur', label: 'Roman Urdu' },
]

function LanguageSection() {
  const { shop, profile, isMd } = useAgency()
  // Goes through speaksEnglish, so a profile whose language is anything but 'ur' shows English as
  // chosen, in line with the texts made by languageOf.
  const current = speaksEnglish(profile) ? 'en' : 'ur'
  async function choose(lang: string) {
    // Comes before the MD check, so that staff who press the language already in use get no
    // refusal.
    if (lang === current) return
    // The segmented control is not disabled for staff, so they are turned away here, before a
    // write is tried. refuse does not return, which is why no else is needed.
    if (!isMd) refuse(onlyMd())
    accepted(
      await agencyCalls(shop).updateAgencyProfile({ lang }, `Language: ${lang === 'ur' ? 'Roman Urdu' : 'English'}`),
    )
    // Picks the text by the new value and not with say, so the message is in the language just
    // chosen even if the page has not switched yet.
    notice(lang === 'ur' ? 'Zaban Roman Urdu kar di gayi ✔' : 'Language changed to English ✔')
  }
  return (
    <SettingsSection
      title={say('Language', 'Zaban (Language)')}
      subtitle={say(
        'App, vouchers, statements, reports and WhatsApp messages',
        'App, voucher, statement, reports aur WhatsApp messages',
      )}
    >
      <SettingsControl>
        <Segmented label="Language" wide choices={languages} value={current} onChange={choose} />
      </SettingsControl>
      <SectionNote>
        {say(
          'Applies to all devices of this company. Old activity-log entries stay in the language they were written in.',
          'Is company ke sab devices par lagay gi. Purani activity log entries usi zaban mein rahen gi jis mein likhi gayi thin.',
        )}
      </SectionNote>
    </SettingsSection>
  )
}

/**
 * The save button of both profile forms. Their save functions hold no role check of their own:
 * they rely on this disabled state and on updateAgencyProfile, which acts as the MD. The reason is
 * written beside the button for those who cannot press it.
 */
function MdButton({ label, onPress }: { label: string; onPress: () => unknown }) {
  const { isMd } = useAgency()
  return (
    <Stack row align="center" wrap>
      <Button kind="primary" icon="save" label={label} disabled={!isMd} onPress={onPress} />
      {!isMd && <Text size="label">{onlyMd()}</Text>}
    </Stack>
  )
}

/**
 * The form's fields as typed. Airlines and credit days are text here too, though the profile keeps
 * a list and a number; companyValues converts them.
 */
type TypedCompany = Record<
  'company' | 'licence' | 'address' | 'phones' | 'email' | 'bank' | 'airlines' | 'defTerms',
  string
>

/**
 * Turns the typed texts into profile values. Airlines may be parted by commas, middle dots or line
 * breaks, and blank pieces are dropped: "PIA, , Airblue" gives two names.
 */
function companyValues({ airlines, defTerms, ...texts }: TypedCompany) {
  const names = airlines
    .split(/[,·\n]/)
    .map((name) => name.trim())
    .filter(Boolean)
  // With no airline name left, the key is omitted altogether, so the spread in save keeps the
  // earlier list instead of emptying it. The credit days use the same default of 15 and the same
  // bounds of 0 to 365 as the profile's field.
  return {
    ...trimmed(texts),
    ...(names.length > 0 && { airlines: names }),
    defTerms: wholeIn(defTerms, usualCreditDays, 0, 365),
  }
}

function CompanySection() {
  const { shop, profile, isMd } = useAgency()
  // The profile as it was when the form opened, or as last saved here. Save compares with this and
  // not with the live profile, so a field that another device changed meanwhile, and that was not
  // touched here, is not sent back with its old value.
  const [start, setStart] = useState(profile)
  // Filled once, on the first render, so a profile update arriving later does not wipe what the
  // user is typing. The company's details come from companyOf, and an empty email is offered as
  // the account's.
  const [typed, setTyped] = useState<TypedCompany>(() => {
    const { shopName, address, phone, email, licence, bank } = companyOf(shop)
    const lists = { airlines: profile.airlines.join(', '), defTerms: String(profile.defTerms) }
    return { company: shopName, licence, address, phones: phone, email: email || shop.account.email, bank, ...lists }
  })
  const bind = binder(typed, (changes) => setTyped({ ...typed, ...changes }))

  async function save() {
    // The typed values lie over the starting ones, so fields that the form does not show keep
    // their starting value and do not count as changed.
    const values = { ...start, ...companyValues(typed) }
    // Tested after trimming, so a name made only of spaces is refused as well.
    if (!values.company) refuse(say('Enter company name', 'Company name likhein'))
    accepted(
      await agencyCalls(shop).updateAgencyProfile(
        changedValues(start, values),
        `Company profile save: ${values.company}`,
      ),
    )
    // The saved values become the new base; without this, a second save would send the first one's
    // changes again.
    setStart(values)
    notice(say('Company profile saved', 'Company profile save ho gaya'))
  }

  return (
    <SettingsSection
      title="Company Profile"
      subtitle={say('These details appear on invoices and prints', 'Invoice aur print par yeh details aati hain')}
    >
      {isMd && <LogoTile />}
      <SettingsControl>
        <Stack>
          <Grid columns={[1, 2]}>
            <TextField label="Company name" required isPrivate {...bind('company')} />
            <TextField label="Licence no." {...bind('licence')} />
            <TextField label="Address" {...bind('address')} />
            <TextField label="Phones" isPrivate {...bind('phones')} />
            <TextField label="Email" {...bind('email')} />
            <NumberField
              label={say('Credit terms (days)', 'Credit terms (din)')}
              help={say('Due date for new credit tickets', 'Naye credit ticket ki due date')}
              {...bind('defTerms')}
            />
          </Grid>
          <TextField
            label={say('Bank details (statement)', 'Bank detail (statement par)')}
            isPrivate
            {...bind('bank')}
          />
          <TextField label={say('Airlines (comma separated)', 'Airlines (comma se)')} lines={3} {...bind('airlines')} />
          <MdButton label="Save Profile" onPress={save} />
        </Stack>
      </SettingsControl>
    </SettingsSection>
  )
}

/**
 * Edits the amount each payment mode held before the first entry. The help under each field shows
 * today's balance from the ledger, to compare with the opening figure being typed.
 */
function OpeningBalancesSection() {
  const { shop, ledger, profile } = useAgency()
  // Every mode gets a field, with "0" where the profile has no opening balance for it yet. As in
  // the company form, the texts are set only once.
  const [typed, setTyped] = useState(() =>
    Object.fromEntries(paymentModes.map((mode) => [mode, String(profile.open[mode] ?? 0)])),
  )
  const bind = binder(typed, (changes) => setTyped({ ...typed, ...changes } as typeof typed))
  // False until the ledger has loaded, and the fields then show "…" in place of a balance that
  // would be too low. The memo keeps the sums from being worked out again at each key press.
  const today = useMemo(() => ledger.loaded && cashByMode(ledger), [ledger])

  async function save() {
    // All fields are checked before the first one is converted, so the write never starts with
    // only some of them checked.
    for (const text of Object.values(typed)) check(numberProblem(text))
    // Takes in every mode, not just the edited ones, because open is written as one whole map. For
    // Cash 5000 and Bank 0 the log text holds "Cash 5000, Bank 0".
    const amounts = paymentModes.map((mode) => [mode, moneyIn(typed[mode])] as const)
    const text = `Opening balances: ${amounts.map((pair) => pair.join(' ')).join(', ')}`
    accepted(await agencyCalls(shop).updateAgencyProfile({ open: Object.fromEntries(amounts) }, text))
    notice(say('Opening balances saved', 'Opening balances save ho gaye'))
  }

  return (
    <SettingsSection
      title="Opening Balances (Money Accounts)"
      subtitle={say(
        'Balances when starting the software — previous account',
        'Software shuru karte waqt ke balances — purana hisab',
      )}
    >
      <SettingsControl>
        <Stack>
          <Grid columns={[2, 2]}>
            {paymentModes.map((mode) => (
              <NumberField
                key={mode}
                label={mode === 'Cash' ? 'Cash in hand' : mode}
                allowNegative
                help={`${say('Today', 'Aaj')}: ${today ? money(today.get(mode) ?? 0) : '…'}`}
                {...bind(mode)}
              />
            ))}
          </Grid>
          <MdButton label="Save Balances" onPress={save} />
        </Stack>
      </SettingsControl>
      <SectionNote>
        {say(
          `These are opening balances only — all received/paid entries are applied on top automatically. See today's balance on the Dashboard. Enter an agent / supplier's previous balance in that party's form under "Opening balance".`,
          'Yeh sirf opening balance hain — in par saari received/paid entries ka asar khud lagta hai. Aaj ka balance Dashboard par dekhein. Agent / supplier ka purana lena-dena us party ke form mein "Opening balance" se likhein.',
        )}
      </SectionNote>
    </SettingsSection>
  )
}

function BackupSection() {
  const { shop, ledger, isMd, can } = useAgency()
  const { tickets, parties, payments, expenses } = ledger.records
  // Shows "…" while a collection is loading, so that a 0 really means no records.
  const count = ({ rows, loaded }: { rows: readonly unknown[]; loaded: boolean }) => (loaded ? rows.length : '…')
  // Needs the loaded flag, since rows are also empty before loading and the demo button would
  // flash up in a full agency. Tickets and parties alone decide, the same two that
  // addAgencyDemoData tests again inside its transaction.
  const isEmpty = ledger.loaded && tickets.rows.length + parties.rows.length === 0

  const calls = agencyCalls(shop)
  const demoText = say(
    'Some sample agents, suppliers and tickets will be created. You can delete them later.',
    'Kuch agents, suppliers aur tickets misal ke tor par ban jayen ge. Baad mein delete kar sakte hain.',
  )

  // Backup and restore stay visible but disabled for staff, while the other actions become false
  // and are left out. useDocs in the counts is a hook, so that entry must not be made conditional.
  return (
    <DataSection
      title="Backup & Data"
      subtitle={say('Keep your data safe in a file', 'Apna data file mein mehfooz rakhein')}
      counts={[
        ['Tickets', count(tickets)],
        ['Parties', count(parties)],
        [say('Payments / expenses', 'Payments / kharchay'), `${count(payments)} / ${count(expenses)}`],
        ['Activity records', count(useDocs(activities))],
      ]}
      actions={[
        {
          label: say('Create backup file', 'Backup file banayein'),
          icon: 'download',
          kind: 'primary',
          disabled: !isMd,
          // writeAgencyBackup checks for the owner again, so the disabled state is not the only
          // guard.
          run: () => writeAgencyBackup(shop),
        },
        { label: 'Restore', icon: 'restore', disabled: !isMd, run: () => restoreBackupFile(shop, agencyBackup()) },
        can('reports') && {
          label: say('Full data Excel', 'Poora data Excel'),
          icon: 'excel',
          run: () => exportAgencyWorkbook(shop),
        },
        can('delete') && {
          label: `Recycle Bin (${recycleBinEntries(ledger).length})`,
          icon: 'delete',
          run: () => openRecycleBin(shop),
        },
        isMd &&
          isEmpty && {
            label: say('Add demo data', 'Demo data dalein'),
            icon: 'add',
            // The write is handed over as a callback, so nothing is created before addDemo calls
            // it.
            run: () => addDemo(demoText, () => calls.addAgencyDemoData()),
          },
      ]}
      note={say(
        'The backup (.json) contains tickets, parties, payments, expenses, users and the activity log. To restore you must type RESTORE. "Full data Excel" puts everything in one Excel file (a separate sheet for each). Deleted entries stay in the Recycle Bin.',
        'Backup (.json) mein tickets, parties, payments, kharchay, users aur activity log sab hota hai. Restore karne ke liye RESTORE likhna parta hai. "Poora data Excel" se sab kuch ek Excel file mein (har cheez ki alag sheet). Delete ki gayi entries Recycle Bin mein rehti hain.',
      )}
    />
  )
}
