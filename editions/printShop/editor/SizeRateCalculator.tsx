/*
 * Prices one piece of work from a typed size or count and a chosen rate, and saves nothing itself.
 * The form holds plain text; useCalculation derives from it on each render the rate, the tile that
 * takes the keys and one complete order line. The page hands that result to the tiles, the presets
 * and the result card, so they agree with each other. The same line then goes into the WhatsApp
 * message or into a new order, and both buttons stay off until there is a rate and an amount above
 * zero.
 */
import { useRef } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { openWhatsAppChat } from '#editions/shared/papers/paper.tsx'
import { Button } from '#kit/buttons/Button.tsx'
import { Chip } from '#kit/buttons/Chip.tsx'
import { ChipGroup } from '#kit/buttons/Chips.tsx'
import { Keypad } from '#kit/buttons/Keypad.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { money } from '#kit/formats/money.ts'
import { decimalText, numberIn } from '#kit/formats/typedNumber.ts'
import { Page } from '#kit/frame/Page.tsx'
import { useIsPhone } from '#kit/frame/widths.ts'
import { useTypeAnywhere } from '#kit/keyboard/useTypeAnywhere.ts'
import { Panes } from '#kit/layout/Panes.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { bound, usePageForm } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { type PrintKhata, useKhata } from '../khata/PrintKhata.ts'
import {
  hasSize,
  lineAmount,
  lineOfRate,
  lineSqFt,
  measureText,
  newLine,
  type PrintOrderLine,
  piecesText,
  type SizeUnit,
  sidesText,
  sizeText,
  sizeUnitNames,
  sqInchesPerSqFt,
} from '../orders/orderLine.ts'
import { countedUnit, isByArea, rates } from '../rates/rate.ts'
import { lineRateText, rateText } from '../rates/rateTexts.ts'
import { choicesOf } from '../recordForms.ts'
import { shortNumberText } from '../records.ts'
import { openOrderEditor } from './PrintOrderEditor.tsx'
import { activeRates } from './pickLine.tsx'

/**
 * 'pc' is a mode but not a size unit, so it has to be turned into a real unit before it reaches an
 * order line or the presets.
 */
type Mode = SizeUnit | 'pc'
type Tile = 'l' | 'w' | 'qty'

const modes = choicesOf<Mode>({ ft: 'Feet', in: 'Inch', cm: 'cm', pc: 'Pieces' })
/**
 * The keys double as names of form fields: the keypad reads `values[tile]` and writes `[tile]`,
 * and each tile binds its field by the same key.
 */
const tiles = choicesOf<Tile>({ l: 'Lambai', w: 'Chaurai', qty: 'Tadaad' })
const presets: Record<SizeUnit, string[]> = {
  ft: ['2x3', '3x6', '4x8', '6x10'],
  in: ['4x6', '8x12', '12x18', '24x36'],
  cm: ['21x30', '30x42', '60x90', '100x200'],
}

/** What is typed, and the line that it comes to. Until a rate is chosen, the first that suits the mode counts. */
function useCalculation(khata: PrintKhata) {
  // Sizes and quantity stay text, so that a half-typed number is not rewritten under the user.
  // `rate` holds a uid, not the rate itself, and is looked up again on each render.
  const form = usePageForm(() => ({
    mode: khata.settings.sizeUnit as Mode,
    rate: '',
    l: '',
    w: '',
    qty: '',
    tile: 'l' as Tile,
  }))
  const { values } = form
  const offered = activeRates(khata)
  // A chosen rate wins, even when the mode no longer suits it. If it has been switched off
  // meanwhile it is not among the offered ones, and the search goes on to the first rate of the
  // right kind, then to the first one there is. With only area rates and the mode 'pc', for
  // example, the last step picks an area rate. Only an empty rate list leaves this undefined.
  const rate =
    offered.find(({ uid }) => uid === values.rate) ??
    offered.find(({ unit }) => isByArea(unit) === (values.mode !== 'pc')) ??
    offered.at(0)
  // An order line needs a size unit even when pieces are counted, so 'pc' falls back to feet.
  const su = values.mode === 'pc' ? 'ft' : values.mode
  // Either side can switch the size off: the mode 'pc', or a rate that is not by area. In the mode
  // 'ft' with a chosen rate per piece, the line is still a counted one.
  const isCounted = values.mode === 'pc' || (!!rate && !isByArea(rate.unit))
  // `values.tile` is left as it was, so the keypad returns to length or width once a size counts
  // again.
  const tile = isCounted ? 'qty' : values.tile
  // For counted work the typed length and width are kept in the form but not put on the line, so
  // they come back when the mode changes.
  const size = isCounted ? {} : { l: numberIn(values.l), w: numberIn(values.w) }
  // The order of the spreads matters: the typed unit, size and quantity have to come last to
  // replace what the rate or the blank line brings. A quantity that reads as 0 counts as 1, so a
  // price shows as soon as the size is typed.
  const line = {
    ...(rate ? lineOfRate(rate, su) : newLine({ su, unit: isCounted ? 'piece' : 'sqft' })),
    su,
    ...size,
    qty: numberIn(values.qty) || 1,
  }
  return { form, offered, rate, isCounted, tile, line }
}

type Calculation = ReturnType<typeof useCalculation>

/** Tells a customer what a size costs, and turns the answer into an order. */
export function SizeRateCalculator() {
  const khata = useKhata()
  const isPhone = useIsPhone()
  const calculation = useCalculation(khata)
  const { form, offered, rate, isCounted, tile, line } = calculation
  const { values, set } = form
  // The amount alone is not enough: without a rate the line is a blank one, which must not go to a
  // customer or into an order.
  const hasPrice = !!rate && lineAmount(line) > 0
  return (
    <Page
      title="Size / Rate Calculator"
      subtitle={dotted('Size likhein, rate khud lag jaye', !isPhone && 'keyboard se bhi likh sakte hain')}
      bottom={
        <Stack row gap={8} justify="end">
          <Button
            kind="send"
            icon="whatsapp"
            label="Bhejein"
            shrinks
            enter="skip"
            disabled={!hasPrice}
            onPress={() => openWhatsAppChat('', priceMessage(khata, line))}
          />
          <Button
            kind="primary"
            icon="add"
            label="Order mein daalein"
            disabled={!hasPrice}
            onPress={() => openOrderEditor({ lines: [line] })}
          />
        </Stack>
      }
    >
      <Panes shares={[2, 1]} stackBelow={660} gap={14}>
        <Card>
          <Stack>
            <Segmented
              label="Size ki unit"
              wide
              choices={modes}
              value={values.mode}
              onChange={(mode) => set({ mode })}
            />
            <SizeTiles {...calculation} />
            {rate ? (
              <Dropdown
                label="Material (rate list se)"
                choices={offered.map((one) => ({ value: one.uid, label: dotted(one.name, rateText(one)) }))}
                value={rate.uid}
                onChange={(rate) => set({ rate, ...(khata.get(rates, rate)?.unit === 'sqin' && { mode: 'in' }) })}
              />
            ) : (
              <InfoBox>Rate list khali hai. Pehle Rate List mein rate daalein.</InfoBox>
            )}
            <Result line={line} isCounted={isCounted} unit={rate ? countedUnit(rate) : 'pcs'} />
            {!isCounted && <SizePresets {...calculation} />}
          </Stack>
        </Card>
        <Card space="small">
          <Keypad text={values[tile]} onChange={(text) => set({ [tile]: decimalText(text).slice(0, 8) })} withPoint />
        </Card>
      </Panes>
    </Page>
  )
}

/**
 * The three fields share one target. Focus on a field bubbles to the div around it and makes that
 * field the current tile, which the on-screen keypad then writes to. For counted work the length
 * and width are disabled and `tile` is already the quantity.
 */
function SizeTiles({ form, isCounted, tile, line: { su } }: Calculation) {
  // Attached only to the current tile's field, so it moves along when the tile changes.
  const typedInto = useRef<HTMLInputElement & HTMLTextAreaElement>(null)
  // The callback reads the ref when it runs, not when it is passed in, so it finds the tile that
  // is current by then.
  useTypeAnywhere(() => typedInto.current?.focus())
  return (
    <Panes stackBelow={0}>
      {tiles.map(({ value: key, label }) => (
        // biome-ignore lint/a11y/noStaticElementInteractions: only remembers where the keypad types
        <div key={key} onFocus={() => form.set({ tile: key })}>
          <NumberField
            label={label}
            hint="—"
            size="main"
            ref={key === tile ? typedInto : undefined}
            isChanged={key === tile}
            disabled={isCounted && key !== 'qty'}
            suffix={key !== 'qty' && sizeUnitNames[su]}
            {...bound(form, key)}
          />
        </div>
      ))}
    </Panes>
  )
}

/**
 * A press replaces length and width together and leaves the quantity alone. Selection compares
 * text, so a typed 3 and 6 light up "3x6" but "3.0" does not.
 */
function SizePresets({ form: { values, set }, line: { su } }: Calculation) {
  return (
    <ChipGroup label="Aam size">
      {presets[su].map((preset) => {
        // "12x18" becomes the texts "12" and "18", the form in which the fields hold them.
        const [l, w] = preset.split('x')
        return (
          <Chip
            key={preset}
            label={`${preset} ${sizeUnitNames[su]}`}
            enter="skip"
            selected={values.l === l && values.w === w}
            onPress={() => set({ l, w })}
          />
        )
      })}
    </ChipGroup>
  )
}

function Result({ line, isCounted, unit }: { line: PrintOrderLine; isCounted: boolean; unit: string }) {
  const [quantity, sqFt] = [shortNumberText(line.qty), lineSqFt(line)]
  const area = hasSize(line) ? `${sidesText(line)} = ${measureText(line)}` : '—'
  // `lineSqFt` is shown as the area of the whole quantity: two pieces of 3 x 6 feet read "x 2 = 36
  // sq ft • 5184 sq inch". Without an area the second row stays empty.
  const all =
    sqFt > 0 && `x ${quantity} = ${shortNumberText(sqFt)} sq ft • ${shortNumberText(sqFt * sqInchesPerSqFt)} sq inch`
  return (
    <Card tone="kind">
      <Stack row justify="space-between" wrap>
        <div>
          <Text size="name">{isCounted ? `${quantity} ${unit}` : area}</Text>
          <Text size="small">{all}</Text>
        </div>
        <Text size="figure" tone="kind">
          <Money amount={lineAmount(line)} />
        </Text>
      </Stack>
    </Card>
  )
}

/**
 * The asterisks make WhatsApp show the shop name and the total in bold. The total comes from the
 * same `lineAmount` as the result card, so the customer reads the figure that was on the screen.
 */
const priceMessage = (khata: PrintKhata, line: PrintOrderLine) =>
  [
    `*${khata.letterhead.shopName}*`,
    dotted(line.name, sizeText(line), `x ${piecesText(line)}`),
    `Rate: ${lineRateText(line)}`,
    `*Total: ${money(lineAmount(line))}*`,
  ].join('\n')
