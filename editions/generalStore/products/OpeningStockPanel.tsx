import { useShop } from '#core/shop/useShop.ts'
import { Segmented } from '#kit/buttons/Segmented.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { PaymentWay } from '../closing/PaymentWay.tsx'
import { type OpeningStock, paidNow } from './openingStock.ts'

interface Props {
  entry: OpeningStock
  onChange: (change: Partial<OpeningStock>) => void
  /** what the typed stock costs */
  total: number
  /** why the supplier's name was refused */
  problem?: string
}

/** Asks where the first stock of a new product comes from. */
export function OpeningStockPanel({ entry, onChange, total, problem }: Props) {
  const suppliers = useShop((shop) => shop.suppliers)
  const currency = useShop((shop) => shop.prefs.currencySymbol)
  const { isPurchase } = entry
  return (
    <Card flat space="small">
      <Stack gap={12}>
        <Text size="heading">Ye stock kahan se aaya?</Text>
        <Segmented
          label="Ye stock kahan se aaya?"
          wide
          choices={[
            { value: false, label: 'Pehle se hai' },
            { value: true, label: 'Abhi khareeda' },
          ]}
          value={isPurchase}
          onChange={(isPurchase) => onChange({ isPurchase })}
        />
        <Text size="label">
          {isPurchase
            ? 'Purchase bill banega aur supplier ke khate mein likha jayega.'
            : 'Pehle se dukaan mein para maal - supplier ki zaroorat nahi.'}
        </Text>
        {isPurchase && (
          <>
            <TextField
              label="Supplier"
              hint="Naam likhein - naya ho to khud ban jayega"
              opensKhata
              offers={suppliers.rows.map((supplier) => supplier.name)}
              error={problem}
              value={entry.supplier}
              onChange={(supplier) => onChange({ supplier })}
            />
            <TextField label="Bill no. (optional)" value={entry.billNo} onChange={(billNo) => onChange({ billNo })} />
            <Segmented<OpeningStock['payment']>
              label="Payment"
              wide
              choices={[
                { value: 'all', label: 'Poore diye' },
                { value: 'none', label: 'Udhaar' },
                { value: 'part', label: 'Kuch diye' },
              ]}
              value={entry.payment}
              onChange={(payment) => onChange({ payment })}
            />
            {entry.payment === 'part' && (
              <NumberField
                label={`Kitne diye (${currency})`}
                value={entry.paid}
                onChange={(paid) => onChange({ paid })}
              />
            )}
            {entry.payment !== 'none' && (
              <PaymentWay value={entry.method} onChange={(method) => onChange({ method })} />
            )}
            <Text size="label">{billLine(total, paidNow(entry, total))}</Text>
          </>
        )}
      </Stack>
    </Card>
  )
}

function billLine(total: number, paid: number): string {
  if (total <= 0) return 'Stock aur khareed rate likhein to bill ki raqam yahan dikhegi.'
  return `Bill: ${money(total)}  •  Diye: ${money(paid)}  •  Khate mein: ${money(total - paid)}`
}
