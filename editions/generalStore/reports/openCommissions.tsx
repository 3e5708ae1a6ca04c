import { refusalOf } from '#core/database/refusal.ts'
import { quantityOrNothing } from '#core/formats/numberText.ts'
import { sameName } from '#core/formats/texts.ts'
import { salesmanNames } from '#core/sales/saleQueries.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { settingsOf } from '#core/shop/shopOptions.ts'
import { shopSettings, shopSettingsUid } from '#core/shop/shopSettings.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { Cell } from '#kit/data/ListRow.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { type FormState, openForm } from '#kit/overlays/openForm.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

interface Row {
  name: string
  /** as typed */
  percent: string
  /** added in this dialog */
  isNew?: boolean
}

interface Values {
  rows: Row[]
  newName: string
}

/** What each salesman gets of his sales, in percent. */
export async function openCommissions(shop: ShopController): Promise<void> {
  const stored = new Map(Object.entries(settingsOf(shop).comm))
  const onBills = salesmanNames(shop)
  const names = [...onBills, ...[...stored.keys()].filter((name) => !onBills.some((known) => sameName(known, name)))]
  const rows = names.map((name) => {
    const percent = stored.get(name.trim().toLowerCase()) ?? 0
    return { name, percent: quantityOrNothing(percent) }
  })
  await openForm<Values>({
    title: 'Salesman commission',
    subtitle: 'Sale ka kitne percent',
    width: 360,
    values: { rows, newName: '' },
    fields: (form) => <CommissionFields {...form} />,
    save: async (values) => {
      const changed = values.rows.filter((row, index) => row.percent !== rows[index]?.percent)
      // read again: another device may have changed other salesmen while the dialog was open
      const comm = withPercents(settingsOf(shop).comm, changed)
      return refusalOf(await shop.db.upsertDoc(shopSettings.write({ comm }, shopSettingsUid)))
    },
    saved: 'Commission save ho gaya',
  })
}

/** Names are stored in lower case. A salesman without a percent above 0 is left out. */
function withPercents(stored: Record<string, number>, rows: readonly Row[]): Record<string, number> {
  const percents = new Map(Object.entries(stored))
  for (const { name, percent } of rows) percents.set(name.trim().toLowerCase(), Math.min(100, numberIn(percent)))
  return Object.fromEntries([...percents].filter(([, percent]) => percent > 0))
}

function CommissionFields({ values: { rows, newName }, set }: FormState<Values>) {
  const name = newName.trim()
  const add = () => {
    const isKnown = rows.some((row) => sameName(row.name, name))
    set({ rows: isKnown ? rows : [...rows, { name, percent: '', isNew: true }], newName: '' })
  }
  return (
    <>
      {rows.map((row, index) => (
        <Stack key={row.name} row>
          <TwoLineText title={row.name} />
          <Cell width={110}>
            <NumberField
              label={row.name}
              hideLabel
              suffix="%"
              autoFocus={row.isNew}
              value={row.percent}
              onChange={(percent) => set({ rows: rows.with(index, { ...row, percent }) })}
            />
          </Cell>
        </Stack>
      ))}
      <Stack row gap={8} align="end">
        <Stack grow>
          <TextField
            label="Naya salesman"
            isPrivate
            value={newName}
            onChange={(newName) => set({ newName })}
            onSubmit={name ? add : undefined}
          />
        </Stack>
        <Button icon="add" iconOnly label="Salesman add karein" enter="skip" disabled={!name} onPress={add} />
      </Stack>
    </>
  )
}
