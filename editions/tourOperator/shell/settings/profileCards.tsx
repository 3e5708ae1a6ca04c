/*
 * Renders the cards of the agency settings that show who the agency and the user are: logo,
 * letterhead details, the person at work and the state of the sync. The logo card acts at once
 * through the logo functions, while the credentials collect typed text in useSettingsForm and
 * store it with one button. Users who are not admins see the same logo and details, but without
 * the logo controls and with the fields disabled.
 */
import { useState } from 'react'
import { shopLogo } from '#core/shop/shopLogo.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { ShopLogo } from '#kit/icons/ShopLogo.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { pickShopLogo, removeShopLogo } from '#shell/settings/changeLogo.ts'
import { useAgency } from '../../access/agency.ts'
import { type AgencyUser, isAdmin } from '../../access/agencyUser.ts'
import { useAccess } from '../../access/useAccess.ts'
import { agencyAddressLine, agencyDisplayName, agencyPhoneLine } from '../../papers/letterhead.ts'
import { loadLogo } from './loadLogo.ts'
import { useSettingsForm } from './useSettingsForm.ts'

/**
 * Stands in the place of the save button, so a user who can't store the fields reads why.
 */
export const AdminOnlyNotice = () => <InfoBox icon="lock">Yeh settings sirf Admin badal sakta hai.</InfoBox>

export function VisualIdentityCard() {
  const shop = useShopController()
  const logo = useShop(shopLogo)
  const { isAdmin } = useAccess()
  // Lives in this card alone and is not cleared after a load, so an address that failed can be
  // corrected and tried again.
  const [address, setAddress] = useState('')
  // Shared by Enter in the field and the Load button. loadLogo trims the text, checks the address
  // and reports failures itself, so nothing is checked here.
  const load = () => loadLogo(shop, address)
  return (
    <SectionCard title="Visual Identity" icon="photo" head="tile">
      <Panes shares={[1, 3]} stackBelow={560} gap={16}>
        <Stack align="center" gap={8}>
          <ShopLogo logo={logo} kind="caravo" size={128} />
          {isAdmin && (
            <Stack row gap={4}>
              <Button size="small" icon="upload" label="Upload" onPress={() => pickShopLogo(shop)} />
              {logo && <RemoveButton label="Logo hatayein" onPress={() => removeShopLogo(shop)} />}
            </Stack>
          )}
        </Stack>
        <Stack gap={8}>
          <Text size="heading">BRAND MARK GUIDELINES</Text>
          <Text size="small" tone="muted">
            Yeh logo vouchers, invoices aur receipts par chhapta hai.
          </Text>
          <Stack row wrap gap={4}>
            {['PNG / JPG', 'MAX 150KB', '1:1 RATIO'].map((rule) => (
              <Pill key={rule}>{rule}</Pill>
            ))}
          </Stack>
          {isAdmin && (
            <TextField
              label="Direct Logo URL (Alternative)"
              hint="https://example.com/logo.png"
              keys="url"
              isPrivate
              value={address}
              onChange={setAddress}
              onSubmit={load}
              suffix={<Button size="small" kind="link" label="Load" onPress={load} />}
            />
          )}
        </Stack>
      </Panes>
    </SectionCard>
  )
}

export function CredentialsCard() {
  const { shop, settings, isAdmin } = useAgency()
  // These are the texts shown before anything is typed, some of them fallbacks: with an empty
  // agency_email the account's email stands in the field. Saving sends only the keys the user
  // typed in, so a fallback that was merely shown is not stored as a setting. Put a new fallback
  // here and not into the typed text, or it would be saved.
  const form = useSettingsForm({
    agency_name: agencyDisplayName(shop),
    agency_license: settings.agency_license,
    agency_email: settings.agency_email || shop.account.email,
    agency_phone: agencyPhoneLine(shop),
    agency_address: agencyAddressLine(shop),
    agency_website: settings.agency_website,
  })
  // Adds the lock to what the form gives for a key. `disabled` comes after the spread, so it wins
  // should the form ever return one of its own.
  const field = (key: keyof typeof form.values) => ({ ...form.field(key), disabled: !isAdmin })
  // Checks the shown name, typed or fallback, so an untouched field passes as long as a name
  // stands in it. A name typed as three spaces trims to '' and gives the notice; nothing is sent
  // then, and the other typed fields stay as they are.
  const save = () =>
    form.values.agency_name.trim()
      ? form.save('✅ Agency profile save ho gayi — vouchers / invoices par update.')
      : notice('Agency name zaroori hai.', true)
  return (
    <SectionCard title="Operational Credentials" icon="certificate" head="tile">
      <Stack>
        <Grid columns={[1, 2]}>
          <TextField label="Agency Designation" {...field('agency_name')} />
          <TextField label="License Registry ID" hint="DTS-XXXX" {...field('agency_license')} />
          <TextField label="Strategic Email" keys="email" {...field('agency_email')} />
          <TextField label="Direct Comms Line" keys="tel" {...field('agency_phone')} />
        </Grid>
        <TextField label="HQ Headquarters Address" {...field('agency_address')} />
        <TextField label="Digital Domain Access" hint="www.example.com" keys="url" {...field('agency_website')} />
        {isAdmin ? (
          <Button kind="primary" icon="save" label="Authorize Global Commit" onPress={save} />
        ) : (
          <AdminOnlyNotice />
        )}
      </Stack>
    </SectionCard>
  )
}

/**
 * Here `isAdmin` is the imported function that takes a user, not the flag of the same name that
 * the other cards take from their hooks. It decides the shown level, 10 for an admin and 5 for
 * everyone else; the number is display text and grants nothing in this card.
 */
export function PersonCard({ user }: { user: AgencyUser }) {
  // Read on each render, even when the user has an email, because a hook can't be called
  // conditionally. It is shown only when user.email is empty.
  const accountEmail = useShop(({ account }) => account.email)
  return (
    <Card tone="kind">
      <Stack>
        <Stack align="center" gap={8}>
          <Avatar name={user.name} size={76} square solid marked />
          <Text size="name" align="center">
            {user.name}
          </Text>
          <Pill tone="success" capitals>
            {user.role} authenticated
          </Pill>
        </Stack>
        <TwoLineText title="Digital ID" sub={user.email || accountEmail} wrapsSub />
        <TwoLineText title="Security Clearance" sub={`LEVEL ${isAdmin(user) ? 10 : 5} • ${user.role.toUpperCase()}`} />
      </Stack>
    </Card>
  )
}

/**
 * A running sync wins in the title, while the icon follows isSynced alone. With busy true and
 * isSynced false the card reads 'Syncing…' beside the waiting cloud; when busy turns false with
 * isSynced still false, the title becomes 'Sync baqi hai' and the icon stays.
 */
export function HealthCard() {
  const { busy, isSynced, text } = useShop(({ sync }) => sync)
  return (
    <SectionCard title="SYSTEM HEALTH" icon={isSynced ? 'cloud_done' : 'cloud_waiting'}>
      <TwoLineText title={busy ? 'Syncing…' : isSynced ? '100% Operational' : 'Sync baqi hai'} sub={text} wrapsSub />
    </SectionCard>
  )
}
