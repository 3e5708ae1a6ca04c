import type { ReactNode } from 'react'
import { dotted } from '#core/formats/texts.ts'
import { useShop } from '#core/shop/useShop.ts'
import {
  cashId,
  isMoneyKind,
  isSendingKind,
  khataOf,
  type WalletTx,
  walletEffectOn,
  walletPaidNow,
  walletProfit,
  walletTxTotal,
} from '#editions/shared/wallet/walletTx.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { moneyIn, numberFieldText } from '#kit/formats/typedNumber.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { signTone } from '#kit/theme/styling.ts'
import { KeyValueRow } from '#kit/typography/KeyValueRow.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { SectionTitle } from '#kit/typography/SectionTitle.tsx'
import { walletBook } from '../book/shopWallet.ts'
import { balanceWithout } from '../book/walletBook.ts'
import type { WalletTxValues } from '../book/walletTxProblem.ts'
import { customerByKey, remainingUdhaar } from '../customers/walletCustomer.ts'

interface Props {
  values: WalletTxValues
  edited?: WalletTx
  onCharges: () => void
  /** the udhaar fields */
  children: ReactNode
}

/** The cash that changes hands at the counter. */
export function cashDue(values: WalletTxValues): [label: string, amount: number] {
  if (isSendingKind(values.type)) return ['Customer se lein', walletPaidNow(values)]
  if (values.type === 'buy') return ['Customer ko dein', walletTxTotal(values)]
  return ['Galle se jayenge', values.amount + values.cost]
}

/** What the typed transaction comes to, and what it leaves in the account and the drawer. */
export function TxSummary({ values, edited, onCharges, children }: Props) {
  const book = useShop(walletBook)
  const { type, amount, charges, cost, commission, udhaar, accountId } = values
  const profit = walletProfit(values)
  // another of his name may be meant
  const customer = udhaar > 0 && !edited ? customerByKey(book, khataOf(values)) : undefined
  const row = (label: string, value: number) => <KeyValueRow label={label} value={<Money amount={value} />} />
  const after = (label: string, id: string) => {
    const balance = balanceWithout(book, id, edited?.uid) + walletEffectOn(values, id)
    return <KeyValueRow label={label} tone={balance < 0 ? 'danger' : undefined} value={<Money amount={balance} />} />
  }
  const [totalLabel, total] = cashDue(values)
  return (
    <Card>
      <Stack gap={8}>
        {row('Raqam', amount)}
        {isMoneyKind(type) && (
          <KeyValueRow
            label={
              <Stack row gap={8}>
                Charges
                <Button kind="link" size="small" label="Badlein" enter="skip" onPress={onCharges} />
              </Stack>
            }
            value={<Money amount={charges} />}
          />
        )}
        {children}
        {udhaar > 0 && <KeyValueRow label="Udhaar (baqi)" tone="warning" value={<Money amount={udhaar} />} />}
        {customer && row(dotted('Khata', customer.name, customer.phone), remainingUdhaar(customer))}
        <KeyValueRow total label={totalLabel} value={<Money amount={total} />} />
        {cost !== 0 && row('Laagat / fee', cost)}
        {commission !== 0 && row('Commission', commission)}
        <KeyValueRow label="Munafa" tone={signTone(profit)} value={<Money amount={profit} />} />
        <SectionTitle caption>Save ke baad</SectionTitle>
        {book.accountById(accountId) && after(values.accountName, accountId)}
        {after('Cash in hand', cashId)}
      </Stack>
    </Card>
  )
}

export async function openCharges(current: number): Promise<number | undefined> {
  const answer = await openForm({
    title: 'Charges badlein',
    width: 380,
    saveLabel: 'OK',
    values: { charges: numberFieldText(current) },
    fields: ({ values, set }) => (
      <NumberField label="Charges" hint="0" value={values.charges} onChange={(charges) => set({ charges })} />
    ),
    save: () => undefined,
  })
  return answer && moneyIn(answer.charges)
}
