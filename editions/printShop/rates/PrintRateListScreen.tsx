/*
 * Lists the shop's rates with search and a filter by category, and opens the editor for a new or
 * existing rate. Each row can also start an order with that rate as its first line. Sharing takes
 * the rows that the page currently finds and makes two things of them: a report table and a text
 * message, which differ in what they reveal.
 */
import { amountText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { exportReport } from '#documents/reports/exportReport.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { dateText } from '#kit/formats/dateText.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { IconBadge } from '#kit/pictures/IconBadge.tsx'
import { ListPage } from '#kit/shapes/ListPage.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { openOrderEditor } from '../editor/PrintOrderEditor.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import { materials } from '../materials/material.ts'
import { lineOfRate } from '../orders/orderLine.ts'
import { loadStarterData } from '../settings/sampleData.ts'
import { editRate } from './editRate.tsx'
import { categoriesOf, categoryIcon, marginPct, type PrintRate, rates, unitLabel, unitNames } from './rate.ts'
import { rateText } from './rateTexts.ts'

export function PrintRateListScreen() {
  const khata = useKhata()
  const all = khata.all(rates)
  // The filters come from the rates themselves, so a shop's own category gets one as soon as a
  // rate uses it, and a category without rates has none.
  const categories = categoriesOf(all).map((value) => ({
    value,
    label: value,
    // Categories are compared exactly, so two spellings that differ in a capital letter count as
    // two categories.
    keeps: ({ cat }: PrintRate) => cat === value,
  }))
  return (
    <ListPage
      title="Rate List"
      subtitle={() => 'Material aur kaam ke rate'}
      rows={all}
      rowKey={({ uid }) => uid}
      onOpen={(rate) => editRate(khata, rate)}
      search={{ hint: 'Material ya kaam dhoondein', texts: ({ name, cat }) => [name, [cat]] }}
      filters={[{ label: 'Qisam', choices: [{ value: '', label: `Sab (${all.length})` }, ...categories] }]}
      row={(rate) => <RateRow khata={khata} rate={rate} />}
      actions={(found) => [{ label: 'Share / export', icon: 'share', run: () => shareRateList(khata, found) }]}
      add={{ label: 'Naya rate', icon: 'add', run: () => editRate(khata) }}
      empty={{
        icon: 'rates',
        title: 'Koi rate nahi',
        text: 'Flex, sticker aur cards ke aam rates se shuru karein.',
        action: { label: 'Shuru ke rates daalein', icon: 'rates', kind: 'primary', run: () => loadStarterData(khata) },
        notFound: 'Koi rate nahi',
      }}
    />
  )
}

function RateRow({ khata, rate }: { khata: PrintKhata; rate: PrintRate }) {
  // A rate without a material, or whose material is gone, finds nothing here, and the row then
  // leaves out the note about stock.
  const material = khata.get(materials, rate.stock)
  // The unit's name is cut at its bracket to keep the row short: "Per sq ft (lambai x chaurai)"
  // becomes "Per sq ft". Whole rates are shown without decimals, others with two, so 65 stays 65
  // and 2.5 becomes 2.50.
  return (
    <>
      <IconBadge icon={categoryIcon(rate.cat)} tone={rate.active ? 'kind' : 'neutral'} size={36} round />
      <TwoLineText
        wrapsSub
        title={rate.active ? rate.name : `${rate.name} (band)`}
        sub={dotted(
          unitNames[rate.unit].split(' (')[0],
          material && `${material.name} se kam`,
          rate.cost > 0 && `munafa ${marginText(rate)}`,
        )}
      />
      <Stack gap={0} align="end">
        <Text size="heading">
          <Money amount={rate.rate} decimals={Number.isInteger(rate.rate) ? 0 : 2} />
        </Text>
        <Text size="label" oneLine>
          / {unitLabel(rate)}
        </Text>
      </Stack>
      <Button
        size="small"
        icon="add"
        iconOnly
        label="Order mein"
        onPress={() => openOrderEditor({ lines: [lineOfRate(rate, khata.settings.sizeUnit)] })}
      />
    </>
  )
}

/**
 * The percentage is on the cost, not on the price: a rate of 65 at a cost of 50 gives 30%. Without
 * a cost marginPct returns 0, so both callers test the cost first rather than show a margin of 0%.
 */
const marginText = (rate: PrintRate) => `${amountText(marginPct(rate))}%`

/** The message goes to customers: it has neither costs nor the rates that are switched off. */
function shareRateList(khata: PrintKhata, shown: readonly PrintRate[]): Promise<unknown> {
  // The table holds every shown rate, including those switched off, together with cost and markup.
  // An unknown cost becomes an empty cell instead of 0.
  const rows = shown.map((rate) => [
    rate.name,
    rate.cat,
    unitLabel(rate),
    rate.rate,
    rate.cost || '',
    rate.cost > 0 ? marginText(rate) : '',
  ])
  // The headers stand in the same order as the values in each row above; a column added to one has
  // to be added to the other.
  const section = { headers: ['Kaam / material', 'Qisam', 'Unit', 'Rate', 'Laagat', 'Munafa %'], rows, right: [4, 5] }
  // Only active rates enter the message, and of each just the name and the price text, so a new
  // field here would be seen by customers.
  const lines = shown.filter(({ active }) => active).map((rate) => `• ${rate.name}: ${rateText(rate)}`)
  const text = `*${khata.letterhead.shopName} • Rate List*\n\n${lines.join('\n')}`
  return exportReport(khata.shop, { title: 'Rate List', subtitle: dateText(Date.now()), sections: [section] }, { text })
}
