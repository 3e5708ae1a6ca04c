import { amountText, quantityText } from '#core/formats/numberText.ts'
import { dotted } from '#core/formats/texts.ts'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { type Column, DataTable } from '#kit/data/DataTable.tsx'
import { priceText } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import { Card } from '#kit/surfaces/Card.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PharmacyStore } from '../kind.ts'
import { unitWord } from '../medicines/medicine.ts'
import { expiryText, isExpired } from '../stock/expiry.ts'
import { usePharmacy } from '../usePharmacy.ts'
import { lineValue, type PurchaseLine } from './purchase.ts'

interface Props {
  lines: readonly PurchaseLine[]
  onOpen?: (line: PurchaseLine, at: number) => void
  onRemove?: (at: number) => void
}

export const boughtText = (books: PharmacyStore, { med, qty, unit }: PurchaseLine): string =>
  quantityText(qty, unitWord(books.medicines.get(med), unit))

const purchaseLineDetail = (books: PharmacyStore, line: PurchaseLine): string =>
  dotted(
    line.batch && `Batch ${line.batch}`,
    `Exp ${expiryText(line.exp)}`,
    boughtText(books, line) + (line.bonus > 0 ? ` + ${quantityText(line.bonus)} bonus` : ''),
  )

/** The lines of a distributor's bill, on its form and on its page. */
export function PurchaseLines({ lines, onOpen, onRemove }: Props) {
  const books = usePharmacy()
  const removal = ({ name }: PurchaseLine, at: number) =>
    onRemove && <RemoveButton enter="skip" label={`${name} hatayein`} onPress={() => onRemove(at)} />
  const columns: Column<PurchaseLine>[] = [
    { label: '#', width: 40, cell: (_, at) => at + 1 },
    { label: 'Dawai', flex: 2.6, cell: ({ name }) => <b>{name}</b> },
    { label: 'Batch', cell: ({ batch }) => batch || '—' },
    {
      label: 'Expiry',
      cell: ({ exp }) => (
        <Text tone={exp > 0 && !isExpired(exp, Date.now()) ? undefined : 'danger'}>{expiryText(exp)}</Text>
      ),
    },
    { label: 'Tadaad', align: 'right', cell: (line) => boughtText(books, line) },
    { label: 'Bonus', width: 70, align: 'right', cell: ({ bonus }) => quantityText(bonus) },
    { label: 'Trade', align: 'right', cell: ({ tpUnit }) => quantityText(tpUnit) },
    { label: 'Disc', width: 64, align: 'right', cell: ({ disc }) => `${quantityText(disc)}%` },
    { label: 'Retail', width: 76, align: 'right', cell: ({ rate }) => quantityText(rate) },
    { label: 'Raqam', align: 'right', cell: (line) => <b>{amountText(lineValue(line))}</b> },
    ...(onRemove ? [{ label: 'Hatayein', heading: ' ', width: 56, cell: removal }] : []),
  ]
  const card = (line: PurchaseLine, at: number) => {
    const prices = dotted(
      `Trade ${priceText(line.tpUnit)}`,
      line.disc > 0 && `Disc ${quantityText(line.disc)}%`,
      `Retail ${priceText(line.rate)}`,
    )
    return (
      <Card space="small">
        <Stack row gap={8} align="center">
          <Stack gap={0} grow>
            <TwoLineText title={line.name} sub={purchaseLineDetail(books, line)} wrapsSub />
            <Text size="label">{prices}</Text>
          </Stack>
          <Text size="name">
            <Money amount={lineValue(line)} />
          </Text>
          {removal(line, at)}
        </Stack>
      </Card>
    )
  }
  return (
    <DataTable
      label="Bill ki dawaiyan"
      columns={columns}
      rows={lines}
      rowKey={(_, at) => at}
      onOpen={onOpen}
      card={card}
      surface
    />
  )
}
