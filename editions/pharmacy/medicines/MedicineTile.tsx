/*
 * The small pieces from which medicine lists are built: pills for expiry and stock, the piece
 * price, and two row contents. The rows bring no frame or press handling, so the list around them
 * has to supply it. Stock is read from the store at each render and not passed in, which keeps the
 * pills in step with the books they are given.
 */
import { priceText } from '#kit/formats/money.ts'
import { Stack } from '#kit/layout/Stack.tsx'
import type { Tone } from '#kit/theme/styling.ts'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import type { PharmacyStore } from '../kind.ts'
import { daysToExpiry, expiryText } from '../stock/expiry.ts'
import { expiringMedicines, isShort, medicineStock, nearestExpiry } from '../stock/stock.ts'
import { formUnitWord, type Medicine, medicineDetail, needsPrescription, stockText } from './medicine.ts'

interface Props {
  books: PharmacyStore
  medicine: Medicine
}

/**
 * Up to 30 days is danger, which takes in negative days; 31 to 90 is a warning, and from 91 on it
 * is a success.
 */
export const expiryTone = (days: number): Tone => (days <= 30 ? 'danger' : days <= 90 ? 'warning' : 'success')

/** The days that are left while they are few, else the month. */
export function ExpiryPill({ exp, before = '' }: { exp: number; before?: string }) {
  // An expiry of 0 means that there is none to show, so a dash stands in for the pill.
  if (exp <= 0) return '—'
  const days = daysToExpiry(exp, Date.now())
  // With "Exp " in front, 45 days left reads "Exp 45 din", while 120 days left shows the expiry
  // date's own text. An expired one drops the prefix.
  const left = days <= 90 ? `${days} din` : expiryText(exp)
  return <Pill tone={expiryTone(days)}>{days < 0 ? 'Expired' : before + left}</Pill>
}

/**
 * Out of stock is tested before low stock, so an empty medicine shows "Khatam" whatever its
 * minimum is.
 */
export function StockPill({ books, medicine }: Props) {
  const stock = medicineStock(books, medicine.uid)
  if (stock <= 0) return <Pill tone="danger">Khatam</Pill>
  return <Pill tone={isShort(books, medicine) ? 'warning' : 'success'}>{stockText(medicine, stock)}</Pill>
}

/**
 * The rate is for one piece, so the word under it follows the form: goli for a tablet, bottle for
 * a syrup.
 */
export function PiecePrice({ medicine }: Pick<Props, 'medicine'>) {
  return (
    <Stack gap={0} align="end">
      <Text size="name" oneLine>
        {priceText(medicine.rate)}
      </Text>
      <Text size="label" oneLine>
        / {formUnitWord(medicine.form)}
      </Text>
    </Stack>
  )
}

/** A medicine as the content of a list's row. */
export function MedicineTile({ books, medicine }: Props) {
  return (
    <>
      <Stack gap={4} grow>
        <TwoLineText title={medicine.name} sub={medicineDetail(medicine)} />
        <Stack row gap={4} wrap>
          <StockPill books={books} medicine={medicine} />
          {expiringMedicines(books).has(medicine) && (
            <ExpiryPill exp={nearestExpiry(books, medicine.uid)} before="Exp " />
          )}
          {needsPrescription(medicine) && <Pill tone="violet">Parchi</Pill>}
        </Stack>
      </Stack>
      <PiecePrice medicine={medicine} />
    </>
  )
}

/** The shorter row of the counter and the pickers. */
export function MedicineRow({ books, medicine }: Props) {
  const stock = medicineStock(books, medicine.uid)
  return (
    <>
      <TwoLineText title={medicine.name} sub={medicineDetail(medicine)} />
      <Stack gap={0} align="end">
        <Text size="name" oneLine>
          {priceText(medicine.rate)}
        </Text>
        <Text size="label" tone={stock > 0 ? undefined : 'danger'} oneLine>
          {stock > 0 ? stockText(medicine, stock) : 'Stock khatam'}
        </Text>
      </Stack>
    </>
  )
}
