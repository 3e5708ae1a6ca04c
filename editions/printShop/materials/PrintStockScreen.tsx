import { dotted } from '#core/formats/texts.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Gauge } from '#kit/charts/Gauge.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { SectionCard } from '#kit/surfaces/SectionCard.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { rates } from '../rates/rate.ts'
import { shortNumberText } from '../records.ts'
import { loadStarterData } from '../settings/sampleData.ts'
import { showMaterialSheet } from './MaterialSheet.tsx'
import { materialAmount, materials, type PrintMaterial } from './material.ts'
import { addStockEntry, editMaterial, setInkLevel } from './materialForms.tsx'

interface Props {
  khata: PrintKhata
  material: PrintMaterial
}

export function PrintStockScreen() {
  const khata = useKhata()
  const isPhone = useIsPhone()
  const { roll = [], ink = [], count = [] } = Object.groupBy(khata.all(materials), ({ kind }) => kind)
  const low = khata.lowMaterials()
  const lowInks = low.filter(({ kind }) => kind === 'ink').map(({ name }) => name)
  const addButton = (kind: PrintMaterial['kind'], label: string) => (
    <Button size="small" icon="add" iconOnly label={label} onPress={() => editMaterial(khata, undefined, kind)} />
  )
  return (
    <Page
      title="Material Stock"
      subtitle={dotted('Roll, ink aur kaghaz', !isPhone && 'order se khud kam')}
      labelledActions
      actions={[
        {
          label: 'Order bhejein',
          icon: 'whatsapp',
          kind: 'send',
          disabled: low.length === 0,
          run: () => sendReorder(khata),
        },
      ]}
      floating={{ label: 'Naya maal', icon: 'add', run: () => addStockEntry(khata) }}
    >
      <Stack>
        {khata.all(materials).length === 0 && (
          <Card>
            <EmptyState
              icon="roll"
              title="Abhi koi material nahi"
              action={
                <Button kind="primary" label="Shuru ka stock + rates daalein" onPress={() => loadStarterData(khata)} />
              }
            />
          </Card>
        )}
        <Panes stackBelow={660} gap={14}>
          <SectionCard title="Rolls (har order se khud kam hota hai)" trailing={addButton('roll', 'Naya roll')}>
            <Stack gap={8}>
              {roll.length === 0 && <Text tone="muted">Koi roll nahi</Text>}
              {roll.map((material) => (
                <RollTile key={material.uid} {...{ khata, material }} />
              ))}
            </Stack>
          </SectionCard>
          <Stack>
            <SectionCard
              title="Ink (machine)"
              trailing={
                lowInks.length > 0 ? <Pill tone="danger">{lowInks.join(', ')} kam</Pill> : addButton('ink', 'Nayi ink')
              }
            >
              {ink.length === 0 && <Text tone="muted">Ink add karein (Cyan, Magenta, Yellow, Black)</Text>}
              <Grid columns={[4, 4]} gap={6}>
                {ink.map((material) => (
                  <InkGauge key={material.uid} {...{ khata, material }} />
                ))}
              </Grid>
            </SectionCard>
            <SectionCard title="Kaghaz / doosra maal" trailing={addButton('count', 'Naya material')}>
              <Stack gap={8}>
                {count.length === 0 && <Text tone="muted">Kuch nahi</Text>}
                {count.map((material) => (
                  <CountedTile key={material.uid} {...{ khata, material }} />
                ))}
              </Stack>
            </SectionCard>
          </Stack>
        </Panes>
      </Stack>
    </Page>
  )
}

function RollTile({ khata, material }: Props) {
  const { left, received, isLow } = khata.stockOf(material)
  const tone = isLow ? 'danger' : 'kind'
  return (
    <Card flat space="small" onOpen={() => showMaterialSheet(material)}>
      <Stack gap={8}>
        <Stack row>
          <IconBadge icon="roll" tone={tone} size={36} />
          <TwoLineText
            title={material.name}
            sub={`${shortNumberText(left)} ft / ${shortNumberText(received)} ft baqi`}
          />
          {isLow && (
            <Pill tone="danger" icon="warning">
              Kam
            </Pill>
          )}
        </Stack>
        <ProgressBar part={received > 0 ? left / received : 0} tone={tone} label={material.name} />
      </Stack>
    </Card>
  )
}

function InkGauge({ khata, material }: Props) {
  return (
    <Card flat space="small" onOpen={() => setInkLevel(khata, material)}>
      <Stack gap={4} align="center">
        <Gauge part={material.level / 100} colour={material.color} />
        <Text size="label">{material.name}</Text>
        <Text size="heading" tone={khata.stockOf(material).isLow ? 'danger' : undefined}>
          {Math.round(material.level)}%
        </Text>
      </Stack>
    </Card>
  )
}

function CountedTile({ khata, material }: Props) {
  const { left, isLow } = khata.stockOf(material)
  const drawnBy = khata.all(rates).filter(({ stock }) => stock === material.uid)
  return (
    <Card flat space="small" onOpen={() => showMaterialSheet(material)}>
      <Stack row>
        <IconBadge icon="sheets" tone={isLow ? 'danger' : 'kind'} size={36} />
        <TwoLineText title={material.name} sub={drawnBy.map(({ name }) => name).join(', ')} />
        <Text size="heading" tone={isLow ? 'danger' : undefined}>
          {materialAmount(material, left)}
        </Text>
      </Stack>
    </Card>
  )
}

/** Enough to hold twice the amount at which it runs low. How full a printer's ink is says nothing of bottles. */
function orderLine(khata: PrintKhata, material: PrintMaterial): string {
  const { name, kind, alert } = material
  if (kind === 'ink') return `• ${name}`
  const wanted = Math.ceil(Math.max(2 * alert - khata.stockOf(material).left, 1))
  return `• ${name} — ${materialAmount(material, wanted)}`
}

function sendReorder(khata: PrintKhata): void {
  const lines = khata.lowMaterials().map((material) => orderLine(khata, material))
  openWhatsAppChat(
    '',
    ['Assalam o Alaikum,', `${khata.letterhead.shopName} ko ye maal chahiye:`, '', ...lines].join('\n'),
  )
}
