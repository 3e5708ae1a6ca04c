import { type ImeiRecord, warrantyText } from '#core/serials/imeiRecord.ts'
import { Chip } from '#kit/buttons/Chip.tsx'
import { Chips } from '#kit/buttons/Chips.tsx'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { openForm } from '#kit/overlays/openForm.tsx'

type Warranty = Pick<ImeiRecord, 'warrantyMonths' | 'warrantyDays'>

const inMonths = (warrantyMonths: number): Warranty => ({ warrantyMonths, warrantyDays: 0 })
const inDays = (warrantyDays: number): Warranty => ({ warrantyMonths: 0, warrantyDays })

/** The usual warranties as chips, and any other one through a dialog. */
export function WarrantyPicker({
  value,
  onChange,
  allowsDays = false,
}: {
  value: Warranty
  onChange: (warranty: Warranty) => void
  allowsDays?: boolean
}) {
  const usual = [inMonths(0), ...(allowsDays ? [inDays(7)] : []), ...[1, 6, 12].map(inMonths)]
  const chosen = usual.find((one) => warrantyText(one) === warrantyText(value))
  async function edit() {
    const typed = await askWarranty(value, allowsDays)
    if (typed) onChange(typed)
  }
  return (
    <Chips
      label="Warranty"
      choices={usual.map((one) => ({ value: one, label: warrantyText(one) || 'Nahi' }))}
      value={chosen}
      onChange={(one) => one && onChange(one)}
    >
      <Chip icon="edit" label={chosen ? 'Aur' : warrantyText(value)} selected={!chosen} onPress={edit} />
    </Chips>
  )
}

const periods = [
  { value: true, label: 'din' },
  { value: false, label: 'mahine' },
]

async function askWarranty(
  { warrantyDays, warrantyMonths }: Warranty,
  allowsDays: boolean,
): Promise<Warranty | undefined> {
  const typed = await openForm({
    title: 'Warranty',
    values: {
      count: String(warrantyDays || warrantyMonths || ''),
      isDays: allowsDays && (warrantyDays > 0 || warrantyMonths === 0),
    },
    fields: ({ values, set }) => (
      <>
        <NumberField
          whole
          label={values.isDays ? 'Kitne din' : 'Kitne mahine'}
          value={values.count}
          onChange={(count) => set({ count })}
        />
        {allowsDays && (
          <Segmented
            label="Muddat"
            wide
            choices={periods}
            value={values.isDays}
            onChange={(isDays) => set({ isDays })}
          />
        )}
      </>
    ),
    save: ({ count }) => (numberIn(count) > 9999 ? 'Itni lambi warranty nahi ho sakti.' : undefined),
  })
  return typed && (typed.isDays ? inDays : inMonths)(numberIn(typed.count))
}
