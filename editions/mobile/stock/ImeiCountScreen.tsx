/*
 * Counts the shelf against the recorded stock: scanned numbers collect in a set, and every render
 * sorts the stock units into found and missing and picks out scanned numbers that belong to no
 * stock unit. Those three groups feed the tiles, the lists on the page and the PDF. The scans live
 * only in this component's state, so leaving the page loses them, and the user is asked first.
 * Scans and stock meet through `unitNumberKey` and `unitNumberKeys`, so a number must pass through
 * the former before it enters the set.
 */
import { useState } from 'react'
import { formatDate } from '#core/formats/dates.ts'
import { dotted } from '#core/formats/texts.ts'
import { type ImeiRecord, imeiUnits, unitNumberKey, unitNumberKeys, whereItWent } from '#core/serials/imeiRecord.ts'
import { useDocs } from '#core/shop/useDocs.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { LoadingPage } from '#kit/frame/LoadingPage.tsx'
import { Page } from '#kit/frame/Page.tsx'
import { useLeaveQuestion } from '#kit/frame/PageStack.tsx'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { confirm } from '#kit/overlays/confirm.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { FormCard, ScanLoopField } from '../forms/fields.tsx'
import { exportTablePdf } from '../papers/exports.ts'
import { longDateTime } from '../papers/mobileReceipt.ts'
import { numberWord, unitNumberText } from '../phoneShop.ts'

/**
 * Caps the rows drawn in each list, not the count or the PDF: with 250 missing units the tile says
 * 250, the list draws 200 and a note below says so.
 */
const mostListed = 200

/** Compares the phones on the shelf, scanned one by one, with the stock. Nothing is stored. */
export function ImeiCountScreen() {
  const shop = useShopController()
  const units = useDocs(imeiUnits)
  // Holds number keys, not raw scans. A scan builds a new `Set` from the current one, because
  // React skips the render when it gets the same object back; a number scanned twice still counts
  // once.
  const [scanned, setScanned] = useState<ReadonlySet<string>>(new Set())
  const word = numberWord(shop)
  const title = `${word} Ginti`
  // With nothing scanned the answer is `true` and the page closes without a question. The hook has
  // to stand above the early return for loading, since React needs the same hooks in the same
  // order on each render.
  useLeaveQuestion(
    () =>
      scanned.size === 0 ||
      confirm({
        title: 'Ginti band karein?',
        text: 'Scan kiye hue number phir se scan karne honge.',
        yes: 'Band karein',
      }),
  )
  // Before the units are loaded, a stock phone could be listed as unknown and the missing list
  // would be too short, so no counting starts until then.
  if (!units.loaded) return <LoadingPage title={title} />

  const stock = units.where('status', 'stock')
  // One matching key is enough, so a phone with two numbers is found by either, and scanning both
  // still counts it once. `Object.groupBy` leaves out a group without members, hence the empty
  // defaults: before the first scan there is no `found` at all.
  const { found = [], missing = [] } = Object.groupBy(stock, (unit) =>
    unitNumberKeys(unit).some((key) => scanned.has(key)) ? 'found' : 'missing',
  )
  // `flatMap` drops a number by returning an empty list and adds a row by returning a list that
  // holds one row. Scan three numbers, one in stock, one sold and one unknown: `found` gets 1 and
  // `extra` gets 2.
  const extra = [...scanned].flatMap((number) => {
    const known = units.where('number', number)
    // One number can have several records, for instance a phone sold and later taken in again. A
    // single record in stock settles it; otherwise the first record describes the number.
    return known.some((unit) => unit.status === 'stock') ? [] : [[number, whatItIs(known[0])]]
  })
  // The page takes its list titles from here by position: 0 missing, 1 found, 2 extra. Reordering
  // the sections would put titles over the wrong rows. In the first section, column 3, counted
  // from 0, is the purchase price.
  const sections = [
    {
      title: `Nahi mile (${missing.length})`,
      headers: ['Model', word, 'Aaya', 'Khareed'],
      rows: missing.map((unit) => [unit.model, unit.imei, dateText(unit.addedAt), money(unit.purchasePrice)]),
      right: [3],
    },
    {
      title: `Mil gaye (${found.length})`,
      headers: ['Model', word],
      rows: found.map((unit) => [unit.model, unit.imei]),
    },
    { title: `Stock mein nahi the (${extra.length})`, headers: [word, 'Kya hai'], rows: extra },
  ]
  const pdf = () => exportTablePdf(shop, { title, subtitle: formatDate(Date.now(), longDateTime), sections })
  return (
    <Page
      title={title}
      actions={[{ label: 'PDF', icon: 'pdf', run: pdf }]}
      band={
        <ScanLoopField
          label={`${word} scan karein (Enter)`}
          autoFocus
          onNumber={(number) => setScanned((now) => new Set(now).add(unitNumberKey(number)))}
        />
      }
    >
      <Stack>
        <Grid columns={[4, 4]} gap={8}>
          <StatTile label="Stock" value={stock.length} />
          <StatTile label="Mil gaye" value={found.length} valueTone="success" />
          <StatTile label="Nahi mile" value={missing.length} valueTone="danger" />
          <StatTile label="Faltu" value={extra.length} valueTone="warning" />
        </Grid>
        <Panes stackBelow={820} gap={14}>
          <CountList
            title={sections[0].title}
            icon="warning"
            rows={missing.map((unit) => [unit.model, dotted(unitNumberText(shop, unit), dateText(unit.addedAt))])}
          />
          <CountList title={sections[2].title} icon="search" rows={extra} />
          <CountList
            title={sections[1].title}
            icon="done"
            rows={found.toReversed().map((unit) => [unit.model, unitNumberText(shop, unit)])}
          />
        </Panes>
      </Stack>
    </Page>
  )
}

/**
 * Explains a scanned number that is not in stock. No record at all, sold, and returned to the
 * supplier each get their own text; another status gives just the model.
 */
function whatItIs(unit: ImeiRecord | undefined): string {
  if (!unit) return 'Record mein hi nahi'
  if (unit.status === 'sold') return `${unit.model}: bik chuka (${dateText(unit.soldAt)})`
  return unit.status === 'supret' ? `${unit.model}: ${whereItWent(unit)}` : unit.model
}

/**
 * Each row is read as title and subtitle, so the two-column `extra` rows can be passed in
 * unchanged.
 */
const CountList = ({ rows, ...card }: { title: string; icon: IconKey; rows: string[][] }) => (
  <FormCard {...card}>
    {rows.slice(0, mostListed).map(([title, sub]) => (
      <div key={title + sub}>
        <TwoLineText title={title} sub={sub} />
      </div>
    ))}
    {rows.length > mostListed && <Text size="label">Pehle {mostListed} dikh rahe hain; PDF mein sab hain.</Text>}
  </FormCard>
)
