import { TextField } from '#kit/fields/TextField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import type { Flyer, FlyerPackageRow, FlyerStyle, FlyerTexts } from './flyer.ts'

/** The fields that are shown, in their order. */
type Labels<Texts> = Partial<Record<keyof Texts, string>>

const commonLabels: Labels<FlyerTexts> = {
  brand: 'Agency Brand Title',
  subtitle: 'Subtitle / Line',
  breakup: 'Nights Breakup',
  f1: 'Flight Outbound (S1)',
  f2: 'Flight Inbound (S2)',
  wa: 'WhatsApp No',
  phone2: 'Phone No',
  email: 'Email Address',
  lic: 'License Details',
  child: 'Child No Bed Rate',
  infant: 'Infant Rate',
  addr: 'Office Address Line',
}

const styleLabels: Record<FlyerStyle, Labels<FlyerTexts>> = {
  1: {
    s1title: 'Flyer Main Title',
    s1sub: 'Flyer Subtitle',
    urdu1: 'Urdu Line 1',
    urdu2: 'Urdu Line 2 (Special Status / Offer)',
  },
  2: {
    duration: 'Duration (e.g. 28 DAYS)',
    city: 'Departure City',
    yeartag: 'Umrah Year Tag',
    pnr: 'PNR Code',
    facilities: 'Facilities Line',
  },
  3: { yeartag: 'Umrah Year Tag' },
}

const hotelLabels: Labels<FlyerPackageRow> = {
  type: 'Label Style',
  expiry: 'Expiry',
  h1: 'Makkah Hotel',
  m1: 'Makkah Distance',
  h2: 'Madina Hotel',
  m2: 'Madina Distance',
}

const scheduleLabels: Labels<FlyerPackageRow> = {
  type: 'Status / Label',
  expiry: 'Expiry',
  h1: 'Departure Date',
  h2: 'Arrival Date',
}

export function FlyerFields({ form, style }: { form: FormState<Flyer>; style: FlyerStyle }) {
  const { packages } = form.values
  return (
    <>
      <SectionTitle>1. Brand &amp; General Info</SectionTitle>
      <Grid columns={[1, 3]}>{fieldsOf(form, { ...commonLabels, ...styleLabels[style] })}</Grid>
      <SectionTitle>2. Dynamic Packages &amp; Expiry Rate Configuration</SectionTitle>
      <Grid columns={[1, 2]}>
        {packages.map((row, at) => (
          <RowFields
            key={at}
            number={at + 1}
            style={style}
            form={{ values: row, set: (change) => form.set({ packages: packages.with(at, { ...row, ...change }) }) }}
          />
        ))}
      </Grid>
    </>
  )
}

function RowFields({ form, number, style }: { form: FormState<FlyerPackageRow>; number: number; style: FlyerStyle }) {
  const priceLabels = { r1: style === 1 ? 'Main Price' : 'Sharing', r2: 'Quad', r3: 'Triple', r4: 'Double' }
  return (
    <Card flat space="small">
      <Stack gap={8}>
        <SectionTitle caption trailing={<Text size="label">ID: #{number}</Text>}>
          Configure PACKAGE {number}
        </SectionTitle>
        <Grid columns={[2, 2]} gap={8}>
          {fieldsOf(form, style === 3 ? scheduleLabels : hotelLabels)}
        </Grid>
        {style !== 3 && <Grid gap={8}>{fieldsOf(form, priceLabels)}</Grid>}
      </Stack>
    </Card>
  )
}

const fieldsOf = <Key extends string>(
  form: FormState<Record<NoInfer<Key>, string>>,
  labels: Partial<Record<Key, string>>,
) =>
  (Object.entries(labels) as [Key, string][]).map(([key, label]) => (
    <TextField
      key={key}
      label={label}
      size="small"
      lang={key.startsWith('urdu') ? 'ur' : undefined}
      {...bound(form, key)}
    />
  ))
