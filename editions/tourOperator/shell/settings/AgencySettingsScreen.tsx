/*
 * Draws the advanced part of the settings: feature switches, rates and voucher texts, backup,
 * account, login security and recent activity. AgencySettingsScreen decides from the user's role,
 * rights and features which cards appear, and the cards fetch their own data through hooks. The
 * rates card edits a form copy of the settings and stores it on request, while the activity card
 * just reads the log.
 */
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { AccountSection, AppSection } from '#editions/shared/settings/SettingsPage.tsx'
import { useSettings } from '#editions/shared/settings/useSettings.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberProblem } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { programVersion } from '#shell/programVersion.ts'
import type { AgencyUser } from '../../access/agencyUser.ts'
import { agencySettings, rateKeys, usualRates } from '../../access/settings.ts'
import { rateLabel } from '../../access/showRates.tsx'
import { useAccess } from '../../access/useAccess.ts'
import { useFeature } from '../../access/useFeatures.ts'
import { DemoDataButton } from '../../demo/DemoDataButton.tsx'
import { type ActivityEntry, activities } from '../../posting/activity.ts'
import { useActivityDetail } from '../../security/audit/useActivityDetail.ts'
import { signOutOfAccount } from '../../security/signOutOfAccount.ts'
import { FeaturesSwitchboard } from '../FeaturesSwitchboard.tsx'
import { downloadAgencyBackup, restoreAgencyBackup } from './agencyBackup.ts'
import { AdminOnlyNotice } from './profileCards.tsx'
import { PasswordCard, TwoStepCard } from './securityCards.tsx'
import { useSettingsForm } from './useSettingsForm.ts'

/** What stands under the agency's profile. */
export function AgencySettingsScreen({ user }: { user: AgencyUser }) {
  const { isAdmin, can } = useAccess()
  const { tfa_global } = useSettings(agencySettings)
  // Any one of three reasons shows the card: the feature is on, the user already has two-step
  // login, or the agency has it switched on for all. A user with tfa_on thus keeps the card after
  // the feature is turned off. useFeature must stay the first operand, because behind || it would
  // be skipped on some renders and break the order of hooks.
  const hasTwoStepCard = useFeature('t_2fa') || user.tfa_on || tfa_global
  // Both the feature and the right to view users are needed. Here too the hook comes first, so
  // that it runs on every render.
  const hasActivityCard = useFeature('t_actlog') && can('users:v')
  return (
    <>
      {isAdmin && <FeaturesSwitchboard />}
      <Panes stackBelow={860} gap={14}>
        <Stack>
          {isAdmin ? <RatesCard /> : <AdminOnlyNotice />}
          {isAdmin && <BackupCard />}
          <AccountSection signOut={signOutOfAccount} />
        </Stack>
        <Stack>
          {hasTwoStepCard && <TwoStepCard user={user} />}
          <PasswordCard user={user} />
          {hasActivityCard && <RecentActivityCard />}
          <div>
            <AppSection forStaff={!isAdmin} />
          </div>
        </Stack>
      </Panes>
      <Text size="label" align="center">
        Tallivo Caravo {programVersion} • internet ke baghair bhi chalta hai
      </Text>
    </>
  )
}

/**
 * Settings that the card edits as plain text. A key added here joins the form's values, but it
 * still needs a field of its own below, unlike the rate keys, whose fields are drawn from their
 * list.
 */
const printKeys = [
  'voucher_prefix',
  'receipt_header',
  'company_ar',
  'voucher_right_title',
  'voucher_right_city',
  'ksa_makkah',
  'ksa_madina',
] as const

function RatesCard() {
  const settings = useSettings(agencySettings)
  // The const assertion keeps each key as a literal type instead of a general string, and the type
  // given to the form below is built from those literals.
  const stored = [...rateKeys, ...printKeys].map((key) => [key, settings[key]] as const)
  // Object.fromEntries forgets which keys it was given, so the assertion restores them. Without
  // it, field and values would not be checked against the known setting names.
  const { values, field, save } = useSettingsForm(
    Object.fromEntries(stored) as Record<(typeof stored)[number][0], string>,
  )
  // Checks the rates alone, in the order of rateKeys, and keeps the first problem found. While
  // there is one, pressing Save shows it as a notice and stores nothing, so several bad rates are
  // reported one after another.
  const problem = rateKeys.map((key) => numberProblem(values[key])).find(Boolean)
  return (
    <SectionCard title="🏢 Currency Rates & Voucher Print">
      <Stack>
        <Grid columns={[3, 3]}>
          {rateKeys.map((key) => (
            <NumberField key={key} label={rateLabel(key)} hint={usualRates[key]} {...field(key)} />
          ))}
        </Grid>
        <Grid columns={[1, 2]}>
          <TextField label="Voucher Prefix" {...field('voucher_prefix')} />
          <TextField label="Receipt Header" {...field('receipt_header')} />
        </Grid>
        <SectionTitle>🎫 Voucher Print Header (same-to-same)</SectionTitle>
        <TextField label="Arabic Company Line (center)" lang="ar" {...field('company_ar')} />
        <Grid columns={[1, 2]}>
          <TextField label="Right-Side Title" {...field('voucher_right_title')} />
          <TextField label="Right-Side City" {...field('voucher_right_city')} />
        </Grid>
        <TextField label="KSA Helpline — MAKKAH" lines={3} {...field('ksa_makkah')} />
        <TextField label="KSA Helpline — MADINA" lines={2} {...field('ksa_madina')} />
        <Button
          kind="primary"
          label="💾 Save Settings"
          onPress={() => (problem ? notice(problem, true) : save('✅ Settings save ho gayi.'))}
        />
      </Stack>
    </SectionCard>
  )
}

/**
 * The screen shows this card to Admins, but hiding it is not the sole guard: the download and the
 * restore each call requireAdmin themselves.
 */
function BackupCard() {
  const shop = useShopController()
  return (
    <SectionCard title="💾 Backup & Restore" trailing={<Text size="label">(Admin only)</Text>}>
      <Stack>
        <Stack row wrap gap={8}>
          <Button kind="primary" icon="download" label="Download Backup" onPress={() => downloadAgencyBackup(shop)} />
          <Button icon="restore" label="Restore from File" onPress={() => restoreAgencyBackup(shop)} />
          <DemoDataButton />
        </Stack>
        <Text size="small" tone="muted">
          Data Tallivo ke andar mehfooz hai aur Cloud / WiFi sync se har device par jata hai. Backup file (.json) alag
          se rakh lein. Is mein cost aur 2FA keys bhi hain — staff ko na dein.
        </Text>
      </Stack>
    </SectionCard>
  )
}

/**
 * How many entries the activity card shows, counted from the start of the log's rows.
 */
const recentCount = 15

/**
 * The first three columns have fixed widths and Detail has none. An entry without a user is shown
 * as 'System'.
 */
const activityColumns: Column<ActivityEntry>[] = [
  { label: 'Time', width: 72, cell: ({ dt }) => dt },
  { label: 'User', width: 90, cell: ({ user }) => user || 'System' },
  { label: 'Action', width: 120, cell: ({ action }) => action },
  {
    label: 'Detail',
    // Held to one line, so a long detail doesn't make its row taller than the others.
    cell: ({ detail }) => (
      <Text size="label" oneLine>
        {detail}
      </Text>
    ),
  },
]

function RecentActivityCard() {
  const log = useDocs(activities)
  const detailOf = useActivityDetail()
  // The rows are cut before the details are worked out, so detailOf runs for at most 15 entries
  // however long the log is. The slice relies on the order in which useDocs delivers the rows;
  // nothing is sorted here.
  const recent = log.rows.slice(0, recentCount).map((entry) => ({ ...entry, detail: detailOf(entry) }))
  // Undefined keeps "still loading" apart from "empty". A loaded log without entries gives [], 3
  // entries that arrive before loading ends are shown at once, and no entries before then give
  // undefined.
  const rows = log.loaded || recent.length > 0 ? recent : undefined
  return (
    <SectionCard title="📋 Recent Activity Log" flush>
      <DataTable
        label="Recent activity"
        dense
        minWidth={440}
        columns={activityColumns}
        rows={rows}
        rowKey={({ uid }) => uid}
        empty="Koi activity nahi."
      />
    </SectionCard>
  )
}
