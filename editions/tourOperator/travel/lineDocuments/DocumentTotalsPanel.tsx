import { amountText } from '#core/formats/numberText.ts'
import { useShopController } from '#core/shop/useShop.ts'
import { Checkbox } from '#kit/buttons/Checkbox.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { money } from '#kit/formats/money.ts'
import { numberIn } from '#kit/formats/typedNumber.ts'
import { Grid } from '#kit/layout/Grid.tsx'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { InfoBox } from '#kit/surfaces/InfoBox.tsx'
import { StatTile } from '#kit/surfaces/StatTile.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { Profit } from '../../access/Profit.tsx'
import { cashBankOptions } from '../../parties/accountOptions.ts'
import { accounts } from '../../posting/accounts.ts'
import type { DocumentReceipt } from './documentPosting.ts'
import type { Amounts } from './rows.ts'

/** Money that is taken together with a save. */
interface ReceivingsDraft {
  isOpen: boolean
  amount: string
  account: string
  note: string
}

export const noReceivings: ReceivingsDraft = { isOpen: false, amount: '', account: accounts.cash, note: '' }

export const receiptOf = ({ isOpen, amount, account, note }: ReceivingsDraft): DocumentReceipt | undefined =>
  isOpen && numberIn(amount) > 0 ? { amount: numberIn(amount), account, note: note.trim() } : undefined

interface Props extends Amounts {
  /** before this save */
  received: number
  draft: ReceivingsDraft
  onChange: (draft: ReceivingsDraft) => void
  isRefund?: boolean
  /** the label of the amount, for a form that always shows it */
  paidLabel?: string
  /** on a wide window */
  columns?: number
}

const saleTexts = {
  buy: 'Total Buying',
  sell: 'Total Selling',
  gain: 'Profit',
  open: 'Add Receivings',
  account: 'Received In',
}
const refundTexts = {
  buy: 'Supplier Refund',
  sell: 'Customer Refund',
  gain: 'Agency Charges',
  open: 'Refund Paid Now',
  account: 'Paid From',
}

export function DocumentTotalsPanel({ buy, sell, received, draft, onChange, isRefund, paidLabel, columns = 4 }: Props) {
  const shop = useShopController()
  const texts = isRefund ? refundTexts : saleTexts
  const gain = isRefund ? buy - sell : sell - buy
  const set = (change: Partial<ReceivingsDraft>) => onChange({ ...draft, ...change })
  const guarded = (amount: number) => <Profit>{amountText(Math.max(0, amount), 2)}</Profit>
  return (
    <Card>
      <Stack>
        <Grid columns={[2, columns]}>
          <StatTile label={texts.buy} value={guarded(buy)} />
          <StatTile label={texts.sell} value={amountText(sell, 2)} />
          <StatTile label={texts.gain} value={guarded(gain)} valueTone="success" />
          <StatTile label="Loss" value={guarded(-gain)} valueTone="danger" />
        </Grid>
        {received > 0 && <InfoBox>{`Pehle se wasool: ${money(received)} • Baqi: ${money(sell - received)}`}</InfoBox>}
        {!paidLabel && <Checkbox label={texts.open} checked={draft.isOpen} onChange={(isOpen) => set({ isOpen })} />}
        {draft.isOpen && (
          <Grid columns={[1, paidLabel ? 2 : 3]}>
            <NumberField
              label={paidLabel ?? 'Amount (PKR)'}
              value={draft.amount}
              onChange={(amount) => set({ amount })}
            />
            <Dropdown
              label={texts.account}
              choices={cashBankOptions(shop)}
              value={draft.account}
              onChange={(account) => set({ account })}
            />
            {!paidLabel && (
              <TextField
                label="Remarks"
                hint="Additional remarks"
                value={draft.note}
                onChange={(note) => set({ note })}
              />
            )}
          </Grid>
        )}
        {draft.isOpen && !paidLabel && <Text size="caption">Chart of Accounts real-time sync</Text>}
      </Stack>
    </Card>
  )
}
