import type { ReactNode } from 'react'
import { quantityText } from '#core/formats/numberText.ts'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { hasKeyboard } from '#kit/keyboard/focus.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { currentTheme } from '#kit/theme/currentTheme.ts'
import type { Tone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { type CountFields, type DrawerCount, type DrawerState, noteFields } from './drawerCount.ts'

export const closingTexts = {
  /** the titles of the two cards and a line under the second; left out while empty */
  sumTitle: '',
  countTitle: '',
  countHelp: '',
  opening: 'Subah galle mein (opening cash)',
  expected: 'Galle mein hona chahiye',
  counted: 'Galla gin kar likhein (asal cash)',
  note: 'Note (e.g. 500 ghar le gaye)',
  close: 'Din band karein',
  closeAgain: 'Closing update karein',
  /** stands where the result will be */
  notCounted: (_expected: string) => '',
  even: (_amount: string) => 'Hisaab barabar hai',
  short: (amount: string) => `Galle mein ${amount} KAM hain`,
  over: (amount: string) => `Galle mein ${amount} ZYADA hain`,
}

export type ClosingTexts = typeof closingTexts

export const drawerTones: Record<DrawerState, Tone> = { even: 'success', short: 'danger', over: 'warning' }

export interface DrawerRow {
  label: string
  amount: number
  tone?: Tone
  /** a sum of the rows above it */
  total?: boolean
}

interface Form {
  fields: CountFields
  count: DrawerCount
  texts: ClosingTexts
  onType: (change: Partial<CountFields>) => void
}

interface SumProps extends Form {
  rows: readonly DrawerRow[]
  remark?: ReactNode
}

/** What came into the drawer and went out of it, down to the cash that should be there. */
export function SumCard({ fields, count, texts, onType, rows, remark }: SumProps) {
  return (
    <Card>
      <Stack gap={8}>
        {texts.sumTitle && <TwoLineText title={texts.sumTitle} />}
        <NumberField
          label={texts.opening}
          hint={quantityText(count.opening)}
          value={fields.opening}
          onChange={(opening) => onType({ opening })}
        />
        {rows.map(({ amount, ...row }) => (
          <KeyValueRow key={row.label} {...row} value={<Money amount={amount} />} />
        ))}
        <KeyValueRow total label={texts.expected} value={<Money amount={count.expected} />} />
        {remark}
      </Stack>
    </Card>
  )
}

interface CountProps extends Form {
  countsNotes?: boolean
  takesFocus: boolean
}

/** The counted cash, and whether it is what the drawer should hold. */
export function CountCard({ countsNotes, takesFocus, ...form }: CountProps) {
  const { fields, count, texts, onType } = form
  const hint = !count.isCounted && texts.notCounted(money(count.expected))
  return (
    <Card>
      <Stack gap={12}>
        {texts.countTitle && <TwoLineText title={texts.countTitle} sub={texts.countHelp} />}
        {countsNotes && <NoteFields {...form} />}
        {Object.keys(count.notes).length > 0 ? (
          <KeyValueRow total label="Note ginti total" value={<Money amount={count.counted} />} />
        ) : (
          <NumberField
            label={texts.counted}
            size="cash"
            autoFocus={takesFocus && !countsNotes && hasKeyboard()}
            prefix={currentTheme().currency.trim()}
            value={fields.counted}
            onChange={(counted) => onType({ counted })}
          />
        )}
        {hint && <InfoBox>{hint}</InfoBox>}
        {count.isCounted && (
          <InfoBox tone={drawerTones[count.state]} icon={count.state === 'even' ? 'done' : 'warning'}>
            {texts[count.state](money(Math.abs(count.difference)))}
          </InfoBox>
        )}
        {countsNotes && (
          <>
            <NumberField
              label="Bank jama / ghar le gaye (Rs.)"
              value={fields.deposit}
              onChange={(deposit) => onType({ deposit })}
            />
            <KeyValueRow label="Kal ke liye galle mein" value={<Money amount={count.counted - count.deposit} />} />
          </>
        )}
        <TextField label={texts.note} value={fields.note} onChange={(note) => onType({ note })} />
      </Stack>
    </Card>
  )
}

function NoteFields({ fields, count, onType }: Form) {
  return (
    <Grid columns={[2, 4]} gap={8}>
      {noteFields.map((key) => (
        <NumberField
          key={key}
          label={key === 'coins' ? 'Sikke (Rs)' : `Rs ${key} ×`}
          suffix={key !== 'coins' && count.notes[key] ? `=${count.notes[key] * Number(key)}` : undefined}
          value={fields[key]}
          onChange={(text) => onType({ [key]: text })}
        />
      ))}
    </Grid>
  )
}
