/*
 * Shows the Umrah packages as cards that can be ticked for a printed catalogue, shared, edited or
 * deleted. The screen holds the ticks and hands each card its own state with a callback, while the
 * packages come from the shop's documents. Printing and sharing work on the package objects that
 * were last rendered. What a user may add, edit or delete depends on the `can` rights, which are
 * asked where each action is offered.
 */
import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { money } from '#kit/formats/money.ts'
import { Page, type PageAction } from '#kit/frame/Page.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import { Photo } from '#kit/pictures/Photo.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useOpenedRecord } from '#shell/menu/useMenu.ts'
import { useAgency } from '../../access/agency.ts'
import { RowActions } from '../../access/listParts.tsx'
import type { Route } from '../../access/routes.ts'
import { openTourWhatsApp } from '../../papers/handOut.ts'
import { photoSource, useRecordPhoto } from '../../papers/photos.ts'
import { packageShareText, printPackageFlyer, printPackagesCatalog } from './packagePapers.tsx'
import { showPackageForm } from './showPackageForm.tsx'
import {
  bannerSlot,
  packagePerPilgrimPrice,
  packageStatus,
  seatFill,
  type UmrahPackage,
  umrahPackages,
} from './umrahPackage.ts'

export function PackagesScreen({ sub }: Route) {
  const { shop, docs, can } = useAgency()
  // Holds uids, not packages, so a tick survives an edit that replaces the package object.
  const [ticked, setTicked] = useState<readonly string[]>([])
  const packages = docs.of(umrahPackages).rows
  // Filtering the current rows keeps the catalogue in list order, whatever the order of ticking,
  // and drops ticks whose package is gone. The results are the same objects as in `packages`,
  // which is what lets `selected.includes(offer)` work further down.
  const selected = packages.filter(({ uid }) => ticked.includes(uid))
  // The form opens over the list when the route's `sub` is "new"; any other value opens nothing.
  useOpenedRecord(sub, () => sub === 'new' && showPackageForm(shop))

  const catalogue: PageAction = {
    label: selected.length > 0 ? `Print Catalog (${selected.length})` : 'Print Catalog',
    icon: 'printer',
    disabled: packages.length === 0,
    // No ticks means the whole list, not an empty catalogue. With 2 of 9 packages ticked the label
    // reads "Print Catalog (2)" and just those two are printed.
    run: () => printPackagesCatalog(shop, selected.length > 0 ? selected : packages),
  }
  // Called without a package, the form starts a new one; the Edit action passes the package to the
  // same function.
  const add: PageAction = { label: 'Add Package', icon: 'add', run: () => showPackageForm(shop) }
  return (
    <Page
      title="Umrah Packages"
      subtitle="Catalog ke liye packages tick karein"
      actions={[catalogue]}
      floating={can('packages:c') ? add : undefined}
    >
      {packages.length === 0 && (
        <EmptyState
          icon="caravo"
          title="Abhi koi package nahi"
          text={'"Add Package" se pehla package banayein, phir us ka flyer ya WhatsApp message bhejein.'}
        />
      )}
      <Grid columns={[1, 3]} gap={16}>
        {packages.map((offer) => (
          <PackageCard
            key={offer.uid}
            offer={offer}
            isSelected={selected.includes(offer)}
            onSelect={(isOn) => setTicked(isOn ? [...ticked, offer.uid] : ticked.filter((uid) => uid !== offer.uid))}
          />
        ))}
      </Grid>
    </Page>
  )
}

interface CardProps {
  offer: UmrahPackage
  isSelected: boolean
  /**
   * Receives the new state of the checkbox, not a toggle: true appends the uid to the ticks, false
   * filters it out.
   */
  onSelect: (isOn: boolean) => void
}

/**
 * Draws one package. Its checkbox keeps no state of its own, so the tick and the highlighted card
 * both follow `isSelected` and cannot disagree.
 */
function PackageCard({ offer, isSelected, onSelect }: CardProps) {
  const { shop } = useAgency()
  const banner = useRecordPhoto(offer.uid, bannerSlot)
  const status = packageStatus(offer)
  // One tone colours both the status pill and the seat bar. Any status besides "Sold Out" and
  // "Expired" falls through to green, so a new status needs a branch here if it should look
  // different.
  const tone = status === 'Sold Out' ? 'danger' : status === 'Expired' ? 'neutral' : 'success'
  // Shared by the WhatsApp button and the row action, so both send the same message. The text is
  // built when pressed, not on each render.
  const share = () => openTourWhatsApp(packageShareText(shop, offer))
  return (
    <Card selected={isSelected}>
      <Stack gap={8} fills>
        <Photo source={photoSource(banner)} height={130} />
        <Stack row gap={8} align="center">
          <Stack gap={4} align="flex-start" grow>
            <Pill tone="success" icon="calendar">
              {offer.days} Days
            </Pill>
            <Pill tone={tone} capitals>
              {status}
            </Pill>
          </Stack>
          <PackageActions offer={offer} share={share} />
          <Checkbox label={`Select ${offer.name}`} hideLabel checked={isSelected} onChange={onSelect} />
        </Stack>
        <Text size="name" as="h2">
          {offer.name}
        </Text>
        <Stack row align="center">
          <Stack grow>
            <ProgressBar part={seatFill(offer)} tone={tone} label="Seats booked" />
          </Stack>
          <Text size="label">
            Seats: {offer.seats_booked}/{offer.seats_total}
          </Text>
        </Stack>
        <Text size="small" tone="muted" twoLines>
          {offer.details || '—'}
        </Text>
        <Stack grow gap={0} justify="flex-end">
          <KeyValueRow icon="hotel" label="Makkah" value={offer.makkah_hotel || '—'} />
          <KeyValueRow icon="hotel" label="Madinah" value={offer.madinah_hotel || '—'} />
          <KeyValueRow total label="Per Pilgrim Price" value={money(packagePerPilgrimPrice(offer))} />
        </Stack>
        <Panes stackBelow={200}>
          <Button wide icon="printer" label="Flyer" onPress={() => printPackageFlyer(shop, offer)} />
          <Button wide icon="whatsapp" kind="send" label="WhatsApp" onPress={share} />
        </Panes>
      </Stack>
    </Card>
  )
}

/**
 * A missing right leaves `false` in the list in place of the action, so the order of the others
 * stays the same. Sharing is offered without asking for a right.
 */
function PackageActions({ offer, share }: { offer: UmrahPackage; share: () => void }) {
  const { shop, calls, can } = useAgency()
  // The deletion is sent just after the dialog is confirmed; declining it ends here without a
  // call.
  async function remove() {
    if (await confirmDelete({ title: `Package "${offer.name}" delete karein?` }))
      accepted(await calls.deletePackage(offer.uid))
  }
  return (
    <RowActions
      actions={[
        { label: 'Share on WhatsApp', icon: 'share', run: share },
        can('packages:e') && { label: 'Edit', icon: 'edit', run: () => showPackageForm(shop, offer) },
        can('packages:d') && { label: 'Delete', icon: 'delete', run: remove },
      ]}
    />
  )
}
