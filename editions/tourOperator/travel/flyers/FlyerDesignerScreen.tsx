import { useState } from 'react'
import { accepted } from '#core/database/refusal.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, type Choice } from '#kit/buttons/Chips.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useLeaveQuestion } from '#kit/frame/PageStack.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirmDiscard } from '#kit/overlays/confirm.tsx'
import { notice } from '#kit/overlays/notice.ts'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { useAgency } from '../../access/agency.ts'
import type { Route } from '../../access/routes.ts'
import { openTourWhatsApp } from '../../papers/handOut.ts'
import { agencyAddressLine, agencyDisplayName, agencyPhoneLine } from '../../papers/letterhead.ts'
import { PaperPreview } from '../../papers/PaperSheet.tsx'
import { showTourShareSheet } from '../../papers/showTourShareSheet.tsx'
import { umrahPackages } from '../packages/umrahPackage.ts'
import { FlyerFields } from './FlyerFields.tsx'
import { buildFlyerWhatsAppText, emptyRow, type Flyer, type FlyerStyle, flyerOfDraft, rowsOfPackages } from './flyer.ts'
import { flyerSheet } from './flyerParts.tsx'
import { ClassicFlyer } from './styles/ClassicFlyer.tsx'
import { CurvedFlyer } from './styles/CurvedFlyer.tsx'
import { IndigoFlyer } from './styles/IndigoFlyer.tsx'

const designs = {
  1: {
    name: 'Classic Red & Green',
    about: 'Packages list, Urdu lines, flight ribbon, child / infant rates.',
    Design: ClassicFlyer,
  },
  2: {
    name: 'Premium Indigo & Red',
    about: 'Direct flight header, days badge, PNR + capsule price blocks.',
    Design: IndigoFlyer,
  },
  3: {
    name: 'Curved Premium',
    about: 'Dark hero, inclusions strip, schedule table, gold footer.',
    Design: CurvedFlyer,
  },
}

const styles = [1, 2, 3] as const

const chips: Choice<FlyerStyle | 0>[] = [
  { value: 0, label: 'All Styles' },
  ...styles.map((style) => ({ value: style, label: `Style ${style}` })),
]

function paperOf(flyer: Flyer, style: FlyerStyle) {
  const { Design } = designs[style]
  return { ...flyerSheet, page: <Design flyer={flyer} /> }
}

export function FlyerDesignerScreen({ sub }: Route) {
  const { shop, settings, calls } = useAgency()
  const [style, setStyle] = useState<FlyerStyle | 0>(styles.find((style) => sub === `style${style}`) ?? 0)
  const [saved, setSaved] = useState(() =>
    flyerOfDraft(settings.social_post, {
      brand: agencyDisplayName(shop),
      wa: agencyPhoneLine(shop),
      email: settings.agency_email || shop.account.email,
      addr: agencyAddressLine(shop),
    }),
  )
  const [flyer, setFlyer] = useState(saved)
  const form: FormState<Flyer> = { values: flyer, set: (change) => setFlyer((flyer) => ({ ...flyer, ...change })) }
  useLeaveQuestion(() => flyer === saved || confirmDiscard())

  async function saveFlyerDraft() {
    accepted(await calls.saveSettings({ social_post: flyer }))
    setSaved(flyer)
    notice('✅ Flyer draft save ho gaya (har device par).')
  }
  return (
    <Page title="Social Media Post Builder" subtitle="Umrah package flyers — PNG / PDF / WhatsApp / Facebook">
      <Stack gap={16}>
        <Chips label="Style" form="solid" choices={chips} value={style} onChange={setStyle} />
        {style === 0 ? (
          <StyleChooser flyer={flyer} onChoose={setStyle} />
        ) : (
          <>
            <SectionCard title="REAL-TIME FLYER EDITOR PANEL" icon="design">
              <Stack gap={16}>
                <Toolbar form={form} style={style} onSave={saveFlyerDraft} />
                <FlyerFields form={form} style={style} />
              </Stack>
            </SectionCard>
            <SectionTitle>Live Preview</SectionTitle>
            <PaperPreview {...paperOf(flyer, style)} />
          </>
        )}
      </Stack>
    </Page>
  )
}

const StyleChooser = ({ flyer, onChoose }: { flyer: Flyer; onChoose: (style: FlyerStyle) => void }) => (
  <>
    <Grid columns={[1, 3]} gap={16}>
      {styles.map((style) => (
        <Card key={style} onOpen={() => onChoose(style)}>
          <Stack gap={8}>
            <Text size="heading">
              Style {style} — {designs[style].name}
            </Text>
            <Text size="small" tone="muted">
              {designs[style].about}
            </Text>
            <Text size="label" tone="primary">
              OPEN EDITOR →
            </Text>
            <div inert>
              <PaperPreview {...paperOf(flyer, style)} />
            </div>
          </Stack>
        </Card>
      ))}
    </Grid>
    <InfoBox>
      Style chunein → upar wala editor bharein (ya "Load my Packages") → "Print / PNG" se tasveer / PDF banayein →
      WhatsApp / Facebook par share karein. "Save Draft" se sab fields yaad rehti hain.
    </InfoBox>
  </>
)

function Toolbar({ form, style, onSave }: { form: FormState<Flyer>; style: FlyerStyle; onSave: () => unknown }) {
  const { shop, docs } = useAgency()
  const { packages } = form.values
  const text = buildFlyerWhatsAppText(form.values, style)
  function loadPackagesIntoFlyer() {
    const rows = rowsOfPackages(docs.of(umrahPackages).rows)
    if (rows.length === 0) return notice('Packages page par pehle koi package banayein.', true)
    form.set({ packages: rows })
    notice(`${rows.length} packages flyer mein aa gaye — rates check kar lein.`)
  }
  const print = () =>
    showTourShareSheet(shop, {
      ...paperOf(form.values, style),
      title: `Flyer — ${designs[style].name}`,
      stem: `Umrah_Flyer_Style${style}`,
      text,
      pictureFirst: true,
    })
  return (
    <Stack row wrap gap={8}>
      <Button size="small" icon="add" label="Add Pkg" onPress={() => form.set({ packages: [...packages, emptyRow] })} />
      <Button
        size="small"
        icon="minus"
        label="Delete Last Pkg"
        disabled={packages.length <= 1}
        onPress={() => form.set({ packages: packages.slice(0, -1) })}
      />
      <Button size="small" icon="download" label="Load my Packages" onPress={loadPackagesIntoFlyer} />
      <Button size="small" icon="printer" label="Print / PNG / PDF" onPress={print} />
      <Button
        size="small"
        icon="whatsapp"
        kind="send"
        label="WhatsApp Share"
        onPress={() => showFlyerSharePreview(text)}
      />
      <Button size="small" icon="save" kind="primary" label="Save Draft" onPress={onSave} />
    </Stack>
  )
}

const showFlyerSharePreview = (message: string) =>
  openForm({
    title: 'WhatsApp Share Preview',
    subtitle: 'Package text auto-ready • edit if needed',
    width: 560,
    values: { phone: '', message },
    fields: (form) => (
      <>
        <Text size="small" tone="muted">
          💡 Tareeqa: neeche text khud tayyar hai. Edit kar sakte hain. Kisi khas number par bhejna ho to number likhein
          (92300…). Behtar: pehle "Print / PNG" se tasveer download karein, phir WhatsApp par is text ke saath bhejein.
        </Text>
        <TextField
          label="WhatsApp Number (optional, e.g. 923001234567)"
          keys="tel"
          autoFocus
          {...bound(form, 'phone')}
        />
        <TextField label="Message" lines={12} {...bound(form, 'message')} />
      </>
    ),
    saveLabel: 'Send to WhatsApp',
    save: ({ message, phone }) => void openTourWhatsApp(message, phone),
  })
