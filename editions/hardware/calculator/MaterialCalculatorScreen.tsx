import { openNewSale } from '#editions/shopTemplate/counter/openNewSale.tsx'
import { useBooks } from '#editions/shopTemplate/useBooks.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Chips, textChoices } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Switch } from '#kit/buttons/Switch.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberIn, typedNumber } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { warn } from '#kit/overlays/notice.ts'
import type { FormState } from '#kit/overlays/openForm.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import type { HardwareStore, hardware } from '../kind.ts'
import { matchNeedsToStock } from './matchNeedsToStock.ts'
import {
  brickResult,
  type CalcResult,
  type MaterialNeed,
  paintResult,
  plasterResult,
  slabResult,
  steelResult,
  tilesResult,
} from './materials.ts'

const typedAtStart = {
  ...{ l: '', w: '', h: '10', rooms: '1', doors: '1', windows: '1', coats: '2' },
  ...{ cl: '', cw: '', inch: '5', area: '' },
  ...{ tl: '', tw: '', box: '8', waste: '' },
  ...{ sl: '', sw: '', sp: '6', ft: '' },
}
const chosenAtStart = {
  tab: 'paint',
  mode: 'slab',
  tile: '12x24',
  mm: '12',
  nineInch: true,
  ceiling: true,
  putty: true,
}

type Input = keyof typeof typedAtStart
type Job = typeof typedAtStart & typeof chosenAtStart

const tabs = [
  { value: 'paint', label: 'Paint', icon: 'paint' },
  { value: 'cement', label: 'Cement', icon: 'cement' },
  { value: 'sariya', label: 'Sariya', icon: 'steel' },
  { value: 'tiles', label: 'Tiles', icon: 'tiles' },
]
const cementModes = [
  { value: 'slab', label: 'Lenter' },
  { value: 'brick', label: 'Chunai (eent)' },
  { value: 'plaster', label: 'Plaster' },
]
const tileSizes = textChoices(['10x13', '12x12', '12x24', '16x16', '24x24', '24x48'])
const barSizes = ['8', '10', '12', '16', '20', '25'].map((mm) => ({ value: mm, label: `${mm}mm` }))

export function MaterialCalculatorScreen() {
  const books = useBooks<typeof hardware>()
  const isPhone = useIsPhone()
  const form = usePageForm<Job>(() => ({ ...typedAtStart, ...chosenAtStart }))
  const { headline, result, details, needs, footnote } = computeCalcResult(form.values, books.settings)
  const buttons = (
    <Panes shares={[2, 3]} stackBelow={0}>
      <Button
        wide
        icon="quotation"
        label="Quotation"
        enter="skip"
        onPress={() => sendNeedsToCounter(books, needs, true)}
      />
      <Button
        wide
        kind="primary"
        icon="sale"
        label="Bill mein daalein"
        onPress={() => sendNeedsToCounter(books, needs, false)}
      />
    </Panes>
  )
  return (
    <Page
      title="Maal Calculator"
      subtitle="Kitna maal lagega — customer ko foran batayein"
      band={<Segmented label="Kaam" choices={tabs} {...bound(form, 'tab')} wide />}
      bottom={isPhone && buttons}
    >
      <Panes stackBelow={640} gap={12}>
        <Card>
          <Stack>
            <Inputs form={form} tileWaste={books.settings.tileWaste} />
          </Stack>
        </Card>
        <Stack>
          <Card>
            <Stack>
              <Grid columns={[2, 2]} gap={8}>
                <StatTile label="Kul kaam" value={headline} />
                <StatTile label="Maal lagega" value={result} form="highlighted" />
              </Grid>
              <Grid columns={[3, 3]} gap={8}>
                {details.map(([value, unit, label]) => (
                  <StatTile key={unit} label={label} value={`${value} ${unit}`} />
                ))}
              </Grid>
            </Stack>
          </Card>
          <InfoBox icon="calculator">{footnote}</InfoBox>
          {!isPhone && buttons}
        </Stack>
      </Panes>
    </Page>
  )
}

function computeCalcResult(job: Job, settings: HardwareStore['settings']): CalcResult {
  const n = (input: Input) => numberIn(job[input])
  const floor = (length: Input, width: Input) => ({ length: n(length), width: n(width) })
  if (job.tab === 'sariya') return steelResult(floor('sl', 'sw'), Number(job.mm), n('sp'), n('ft'))
  if (job.tab === 'tiles')
    return tilesResult(floor('tl', 'tw'), job.tile, n('box'), typedNumber(job.waste) ?? settings.tileWaste)
  if (job.tab === 'cement') {
    if (job.mode === 'slab') return slabResult(floor('cl', 'cw'), n('inch'))
    return job.mode === 'brick' ? brickResult(n('area'), job.nineInch) : plasterResult(n('area'), settings.plasterCov)
  }
  const counts = { rooms: n('rooms'), doors: n('doors'), windows: n('windows'), coats: n('coats') }
  return paintResult(
    { ...floor('l', 'w'), height: n('h'), ...counts, withCeiling: job.ceiling, withPutty: job.putty },
    settings,
  )
}

function Inputs({ form, tileWaste }: { form: FormState<Job>; tileWaste: number }) {
  const { tab, mode } = form.values
  const fields = (labels: Partial<Record<Input, string>>) => (
    <Grid columns={[2, 2]} gap={8}>
      {Object.entries(labels).map(([input, label]) => (
        <NumberField key={input} label={label} {...bound(form, input as Input)} />
      ))}
    </Grid>
  )
  const toggle = (key: 'nineInch' | 'ceiling' | 'putty', label: string) => (
    <Switch label={label} on={form.values[key]} onChange={(on) => form.set({ [key]: on })} />
  )
  const [length, width] = ['Lambai (ft)', 'Chorai (ft)']
  if (tab === 'cement') {
    return (
      <>
        <Chips label="Cement ka kaam" choices={cementModes} {...bound(form, 'mode')} />
        {fields(mode === 'slab' ? { cl: length, cw: width, inch: 'Motai (inch)' } : { area: 'Raqba (sq ft)' })}
        {mode === 'brick' && toggle('nineInch', '9 inch deewar (warna 4.5 inch)')}
      </>
    )
  }
  if (tab === 'sariya') {
    return (
      <>
        <SectionTitle caption>SARIYA (MM)</SectionTitle>
        <Chips label="Sariya (mm)" choices={barSizes} {...bound(form, 'mm')} />
        <SectionTitle caption>LENTER / SLAB</SectionTitle>
        {fields({ sl: length, sw: width, sp: 'Fasla (inch)', ft: 'Ya kul ft (khud)' })}
      </>
    )
  }
  if (tab === 'tiles') {
    return (
      <>
        <SectionTitle caption>FARSH / DEEWAR</SectionTitle>
        {fields({ tl: length, tw: width })}
        <Chips label="Tile ka size (inch)" choices={tileSizes} {...bound(form, 'tile')} />
        {fields({ box: 'Ek dabbay mein tiles', waste: `Waste % (${tileWaste})` })}
      </>
    )
  }
  return (
    <>
      <SectionTitle caption>KAMRA / DEEWAR</SectionTitle>
      {fields({
        l: length,
        w: width,
        h: 'Unchai (ft)',
        rooms: 'Kamray',
        doors: 'Darwaze',
        windows: 'Khirkiyan',
        coats: 'Coat',
      })}
      {toggle('ceiling', 'Chhat bhi')}
      {toggle('putty', 'Putty bhi')}
    </>
  )
}

function sendNeedsToCounter(books: HardwareStore, needs: readonly MaterialNeed[], asQuotation: boolean): void {
  const { lines, missing } = matchNeedsToStock(books.items.rows, needs)
  openNewSale({ lines, asQuotation })
  // Other notices would vanish as the counter opens.
  if (lines.length === 0) warn('Stock mein milta julta item nahi mila — bill mein khud add karein')
  else if (missing.length > 0) warn(`${missing.length} cheez stock mein nahi mili — khud add kar lein`)
}
