import { useState } from 'react'
import { changedValues } from '#core/database/documents/docFamily.ts'
import { refusalOf } from '#core/database/refusal.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { TypedDayField } from '#editions/shared/airTickets/ticketFields.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { DateField } from '#kit/fields/DateField.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { recordChoices } from '#kit/fields/namedChoices.ts'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { agencyCalls } from '../../access/agency.ts'
import { requireAgencyRight } from '../../access/agencyUser.ts'
import { todayText } from '../../access/dates.ts'
import { saveTarget } from '../../posting/batch.ts'
import { advanceHelp } from '../../posting/payment.ts'
import { groups } from '../groups/group.ts'
import { roomTypes } from '../lineDocuments/choices.ts'
import { dayForTyping, dayProblem, storedDay } from '../typedDays.ts'
import { type Pilgrim, type PilgrimValues, paxTypes, pilgrims, visaStatuses } from './pilgrim.ts'
import { type FormPictures, PaperFields, PortraitField, passportSlot, takePicture } from './pilgrimPictures.tsx'
import { readPassportMrz } from './readPassportMrz.ts'

const startOf = (pilgrim = pilgrims.make()) => ({
  passport_no: pilgrim.passport_no,
  name: pilgrim.name,
  gender: pilgrim.gender,
  pax_type: pilgrim.pax_type || 'Adult',
  bed_required: pilgrim.bed_required ?? true,
  room_type: pilgrim.room_type,
  nationality: pilgrim.nationality || 'Pakistani',
  mofa_no: pilgrim.mofa_no,
  group_id: pilgrim.group_id,
  visa_no: pilgrim.visa_no,
  pnr: pilgrim.pnr,
  passport_expiry: dayForTyping(pilgrim.passport_expiry),
  status: (visaStatuses.find((status) => status === pilgrim.status) ?? visaStatuses[0]) as string,
  phone: pilgrim.phone,
  grp_no: pilgrim.grp_no,
  isSolo: false,
  price: '',
  paid: '',
  departure: '',
  photos: {} as FormPictures['taken'],
})

type Typed = ReturnType<typeof startOf>

interface Opening {
  pilgrim?: Pilgrim
  /** opened by the portal's button: begins with the box for the passport's zone */
  scans?: boolean
}

export async function showPilgrimForm(shop: ShopController, { pilgrim, scans }: Opening = {}): Promise<void> {
  requireAgencyRight(shop, pilgrim ? 'mutamers:e' : 'mutamers:c')
  const target = saveTarget(pilgrims, pilgrim)
  await openForm<Typed>({
    title: pilgrim ? 'Edit Pilgrim (Mutamer)' : 'Add Pilgrim (Mutamer)',
    width: 600,
    values: startOf(pilgrim),
    fields: (form) => <PilgrimFields form={form} pilgrim={pilgrim} scans={scans} />,
    saveLabel: pilgrim ? 'Update Pilgrim' : 'Save Pilgrim',
    saved: pilgrim ? '✅ Pilgrim update ho gaya.' : '✅ Pilgrim add ho gaya.',
    save: async ({ isSolo: isTicked, price, paid, departure, photos, ...typed }) => {
      const isSolo = isTicked && !typed.group_id
      const problem = dayProblem([typed.passport_expiry])
      if (problem) return problem
      if (isSolo && numberIn(price) <= 0) return 'Package Price likhein.'
      const values = {
        ...typed,
        passport_expiry: storedDay(typed.passport_expiry),
        passport_no: typed.passport_no.trim().toUpperCase(),
        name: typed.name.trim().toUpperCase(),
        mofa_no: typed.mofa_no.trim(),
        visa_no: typed.visa_no.trim(),
        pnr: typed.pnr.trim(),
        phone: typed.phone.trim(),
        grp_no: typed.grp_no.trim(),
      }
      const changes = pilgrim ? changedValues<Partial<PilgrimValues>>(pilgrim, values) : values
      const solo = isSolo ? { price: numberIn(price), paid: numberIn(paid), departure } : undefined
      return refusalOf(await agencyCalls(shop).saveMutamer(changes, target, { solo, photos }))
    },
  })
}

const modes = [
  { value: false, label: 'Manual Mode' },
  { value: true, label: 'Auto (Scan)' },
]
const genders = [
  { value: 'M', label: 'Male' },
  { value: 'F', label: 'Female' },
]
const beds = [
  { value: true, label: 'Yes' },
  { value: false, label: 'No' },
]
const rooms = [{ value: '', label: '—' }, ...textChoices(roomTypes)]
const statuses = visaStatuses.map((value, at) => ({ value: value as string, label: `${at + 1}. ${value}` }))

function PilgrimFields({ form, pilgrim, scans = false }: Opening & { form: FormState<Typed> }) {
  const { values, set } = form
  const [isScanning, setScanning] = useState(scans)
  const affiliations = recordChoices(useDocs(groups).rows, 'Individual (koi group nahi)')
  const pictures: FormPictures = {
    owner: pilgrim?.uid,
    taken: values.photos,
    onTake: (slot, picture) => set({ photos: { ...values.photos, [slot]: picture } }),
  }
  return (
    <>
      {scans && <InfoBox>Yeh program MAQAM / NUSUK portal se data nahi laata — details passport se bharein.</InfoBox>}
      <Segmented label="Entry mode" wide choices={modes} value={isScanning} onChange={setScanning} />
      {isScanning && <PassportScan form={form} pictures={pictures} />}
      <PortraitField pictures={pictures} />
      <Panes shares={[2, 3]}>
        <TextField label="Passport No *" capitals autoFocus={!scans} {...bound(form, 'passport_no')} />
        <TextField label="Pilgrim Full Name *" capitals {...bound(form, 'name')} />
      </Panes>
      <Panes stackBelow={0}>
        <Dropdown label="Gender" choices={genders} {...bound(form, 'gender')} />
        <Dropdown label="Pax Type" choices={textChoices(paxTypes)} {...bound(form, 'pax_type')} />
      </Panes>
      <Panes stackBelow={0}>
        <Dropdown
          label="Bed Required"
          choices={beds}
          value={values.bed_required}
          onChange={(bed_required) => set({ bed_required })}
        />
        <Dropdown label="Room" choices={rooms} {...bound(form, 'room_type')} />
      </Panes>
      <Panes>
        <TextField label="MOFA No" {...bound(form, 'mofa_no')} />
        <Dropdown label="Group Affiliation" choices={affiliations} {...bound(form, 'group_id')} />
      </Panes>
      {!pilgrim && !values.group_id && <SoloFields form={form} />}
      <Panes>
        <TextField label="Visa No" {...bound(form, 'visa_no')} />
        <TextField label="PNR Details" {...bound(form, 'pnr')} />
      </Panes>
      <Panes>
        <TypedDayField label="Passport Expiry Date *" {...bound(form, 'passport_expiry')} />
        <Dropdown label="Visa Processing Status *" choices={statuses} {...bound(form, 'status')} />
      </Panes>
      <Panes>
        <TextField label="Phone / WhatsApp Number" keys="tel" {...bound(form, 'phone')} />
        <TextField
          label="Manual Group # Override (Optional)"
          hint="Leave empty to use automatic"
          {...bound(form, 'grp_no')}
        />
      </Panes>
      <PaperFields pictures={pictures} />
    </>
  )
}

const SoloFields = ({ form }: { form: FormState<Typed> }) => (
  <>
    <Checkbox
      label="Solo Pilgrim — apna group + ledger khud ban jaye"
      checked={form.values.isSolo}
      onChange={(isSolo) => form.set({ isSolo })}
    />
    {form.values.isSolo && (
      <Panes>
        <NumberField label="Package Price (Rs.)" hint="e.g. 250000" {...bound(form, 'price')} />
        <NumberField label="Paid (Rs.)" hint="0" help={advanceHelp} {...bound(form, 'paid')} />
        <DateField label="Departure" anyYear clearable {...bound(form, 'departure')} />
      </Panes>
    )}
  </>
)

const sampleZone = 'P<PAKKHAN<<MUHAMMAD<ALI<<<<<<<<<<<<<<<<<<<<<\nAB12345671PAK8501019M3001012<<<<<<<<<<<<<<04'

function PassportScan({ form, pictures }: { form: FormState<Typed>; pictures: FormPictures }) {
  const [zone, setZone] = useState('')
  function read() {
    const details = readPassportMrz(zone, todayText())
    if (!details) return notice('MRZ ki dono lines paste / scan karein (P<PAK...).', true)
    form.set({ ...details, passport_expiry: dayForTyping(details.passport_expiry) })
    notice('✅ MRZ se passport details bhar di gayin.')
  }
  return (
    <SectionCard title="🛂 Passport Auto Scan">
      <Stack gap={8}>
        <Text size="small" tone="muted">
          Passport reader se MRZ (neeche ki 2 lines) scan karein ya type/paste karein — naam, passport no, gender,
          expiry khud bhar jayenge. Passport page ki photo bhi le lein.
        </Text>
        <TextField
          label="MRZ"
          hideLabel
          hint={sampleZone}
          lines={2}
          isPrivate
          autoFocus
          value={zone}
          onChange={setZone}
        />
        <Stack row wrap gap={8}>
          <Button size="small" kind="accent" icon="scan" label="Read MRZ" onPress={read} />
          <Button
            size="small"
            enter="skip"
            icon="photo"
            label="Scan Passport Page"
            onPress={() => takePicture(pictures, passportSlot, true)}
          />
        </Stack>
      </Stack>
    </SectionCard>
  )
}
