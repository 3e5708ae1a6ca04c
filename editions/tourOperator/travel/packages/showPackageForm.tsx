import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { Photo } from '#kit/pictures/Photo.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { requireAgencyRight } from '../../access/agencyUser.ts'
import { photoSource, pickPhotoBase64, useRecordPhoto } from '../../papers/photos.ts'
import { saveTarget } from '../../posting/batch.ts'
import { packageChanges, type TypedPackage, typedPackage } from './typedPackage.ts'
import { bannerSlot, packageStatuses, roomRates, type UmrahPackage, umrahPackages } from './umrahPackage.ts'

/** `banner` is a newly picked one. */
type Typed = TypedPackage & { banner: string }

export async function showPackageForm(shop: ShopController, stored?: UmrahPackage): Promise<void> {
  requireAgencyRight(shop, stored ? 'packages:e' : 'packages:c')
  const target = saveTarget(umrahPackages, stored)
  await openForm<Typed>({
    title: stored ? 'Edit Package' : 'Add New Package',
    width: 660,
    values: { ...typedPackage(stored), banner: '' },
    fields: (form) => <PackageFields form={form} id={stored?.uid} />,
    saveLabel: 'Save Package',
    saved: stored ? '✅ Package update.' : '✅ Naya package bana.',
    save: async (typed) =>
      refusalOf(await agencyCalls(shop).savePackage(packageChanges(typed, stored), target, typed.banner || undefined)),
  })
}

function PackageFields({ form, id }: { form: FormState<Typed>; id?: string }) {
  const statuses = new Set([...packageStatuses, form.values.status])
  const storedBanner = useRecordPhoto(id, bannerSlot)
  return (
    <>
      <TextField label="Package Name / Title *" hint="e.g. 15 Days Premium Umrah" autoFocus {...bound(form, 'name')} />
      <Panes>
        <NumberField whole label="Duration (Days)" {...bound(form, 'days')} />
        <NumberField label="Base Starting Price" {...bound(form, 'price')} />
        <TextField label="Airline" hint="e.g. Saudia" {...bound(form, 'airline')} />
      </Panes>
      <Panes>
        <TextField label="Makkah Hotel" hint="e.g. Burj Al Sakina" {...bound(form, 'makkah_hotel')} />
        <TextField label="Madinah Hotel" hint="e.g. Qasr Al Rahma" {...bound(form, 'madinah_hotel')} />
      </Panes>
      <TextField
        label="Details / Inclusions"
        hint="Visa, ticket, hotel, transport, ziarat"
        {...bound(form, 'details')}
      />
      <Card flat space="small">
        <SectionTitle caption>Room Rates (Rs. per person)</SectionTitle>
        <Grid columns={[2, 3]}>
          {roomRates.map(({ key, label }) => (
            <NumberField key={key} label={label} {...bound(form, key)} />
          ))}
        </Grid>
      </Card>
      <Panes>
        <NumberField whole label="Total Seats" {...bound(form, 'seats_total')} />
        <NumberField whole label="Seats Booked" {...bound(form, 'seats_booked')} />
        <Dropdown label="Status" choices={textChoices([...statuses])} {...bound(form, 'status')} />
      </Panes>
      <BannerRow banner={form.values.banner || storedBanner} onPick={(banner) => form.set({ banner })} />
    </>
  )
}

function BannerRow({ banner, onPick }: { banner: string; onPick: (banner: string) => void }) {
  async function pick() {
    const picked = await pickPhotoBase64(1200)
    if (picked) onPick(picked)
  }
  return (
    <Stack row align="center">
      <Photo source={photoSource(banner)} label="Banner" size={110} height={62} />
      <Button enter="skip" icon="photo" label={banner ? 'Change Banner' : 'Upload Banner'} onPress={pick} />
    </Stack>
  )
}
