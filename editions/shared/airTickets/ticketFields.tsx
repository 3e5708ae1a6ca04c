import { type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { say } from '#core/formats/say.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField, type TextFieldProps } from '#kit/fields/TextField.tsx'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { bound } from '#kit/shapes/usePageForm.ts'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { type FareParts, typedDay } from './airTickets.ts'

/** Gives a field of a row its value and its change: `<TextField label="Name" {...bind('name')} />`. */
type Bind<Row> = <K extends keyof Row>(key: K) => { value: Row[K]; onChange: (value: Row[K]) => void }

export const binder =
  <Row,>(row: Row, change: (values: Partial<Row>) => void): Bind<Row> =>
  (key) =>
    bound({ values: row, set: change }, key)

interface RowsProps<Row> {
  /** "Passenger", "Flight" */
  noun: string
  rows: readonly Row[]
  onChange: (rows: Row[]) => void
  /** a new row; a flight begins where the one before it lands */
  blank: (last: Row | undefined) => Row
  /** so many rows stay */
  atLeast?: number
  /** the number of the first row, where others stand before it */
  firstNumber?: number
  /** the buttons */
  labels?: { add: string; remove: string }
  fields: (bind: Bind<Row>, index: number) => ReactNode
}

/**
 * The passengers or the flights of a ticket: a block of fields for each, with buttons to add and remove one. The cursor goes
 * into a new one, or into one that is still empty.
 */
export function TravelRows<Row>(props: RowsProps<Row>) {
  const { noun, rows, onChange, blank, atLeast = 1, firstNumber = 1, fields } = props
  const labels = props.labels ?? {
    add: say(`Add ${noun.toLowerCase()}`, `${noun} add karein`),
    remove: say('Remove', 'Hatayein'),
  }
  const last = useRef<HTMLDivElement>(null)
  const change = (index: number) => (values: Partial<Row>) => onChange(rows.with(index, { ...rows[index], ...values }))
  function add() {
    const isEmpty = rows.length > 0 && JSON.stringify(rows.at(-1)) === JSON.stringify(blank(rows.at(-2)))
    if (!isEmpty) flushSync(() => onChange([...rows, blank(rows.at(-1))]))
    const fields = last.current?.querySelectorAll('input') ?? []
    ;[...fields].find(({ value }) => value === '')?.focus()
  }
  return (
    <Stack>
      {rows.map((row, index) => (
        <Card key={index} flat space="small">
          {/* biome-ignore lint/a11y/useSemanticElements: a fieldset does not shrink with its card */}
          <div
            ref={index === rows.length - 1 ? last : undefined}
            role="group"
            aria-label={`${noun} ${firstNumber + index}`}
          >
            <Stack gap={8}>
              <Stack row align="center" justify="space-between">
                <Text size="caption">{`${noun} ${firstNumber + index}`}</Text>
                {rows.length > atLeast && (
                  <Button
                    kind="link"
                    size="small"
                    enter="skip"
                    label={labels.remove}
                    onPress={() => onChange(rows.toSpliced(index, 1))}
                  />
                )}
              </Stack>
              <Grid>{fields(binder(row, change(index)), index)}</Grid>
            </Stack>
          </div>
        </Card>
      ))}
      <Stack row>
        <Button size="small" icon="add" enter="skip" label={labels.add} onPress={add} />
      </Stack>
    </Stack>
  )
}

export const dayProblem = (): string => say('Type the date as dd/mm/yyyy', 'Tareekh dd/mm/yyyy likhein')

/** A date of birth or of expiry: decades away, so typing beats a calendar. Its value is the text; `typedDay` reads it. */
export function TypedDayField(props: Pick<TextFieldProps, 'label' | 'value' | 'onChange' | 'help'>) {
  const [leftWith, setLeftWith] = useState(props.value)
  const isWrong = leftWith === props.value && typedDay(props.value) === undefined
  return (
    <TextField
      {...props}
      hint="dd/mm/yyyy"
      isPrivate
      error={isWrong ? dayProblem() : undefined}
      onLeave={() => setLeftWith(props.value)}
    />
  )
}

interface FareProps {
  parts: FareParts<string>
  onChange: (parts: FareParts<string>) => void
  /** for a user who may not see costs */
  hideCost?: boolean
}

/** The seven parts of a fare: the supplier's side over the buyer's. */
export function FarePartsBox({ parts, onChange, hideCost }: FareProps) {
  const bind = binder(parts, (values) => onChange({ ...parts, ...values }))
  return (
    <>
      {!hideCost && (
        <Grid>
          <NumberField label="Base fare (cost)" {...bind('cBase')} />
          <NumberField label="Taxes (cost)" {...bind('cTax')} />
          <NumberField label="Other charges" {...bind('cOther')} />
        </Grid>
      )}
      <Grid>
        <NumberField label="Base fare (sale)" {...bind('sBase')} />
        <NumberField label="Taxes (sale)" {...bind('sTax')} />
        <NumberField label="Service fee" {...bind('sFee')} />
        <NumberField label="Discount" {...bind('disc')} />
      </Grid>
    </>
  )
}
