import { dotted } from '#core/formats/texts.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { kinds } from '#core/kinds.ts'
import type { ReceiptData } from '#core/receipts/receipt.ts'
import { backWays, openPaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { openPaperSheet } from '#editions/shared/papers/paper.tsx'
import { untilLoaded } from '#editions/shopTemplate/BooksStore.ts'
import { customerBalance, supplierBalance } from '#editions/shopTemplate/parties/balances.ts'
import { paymentMethods } from '#editions/shopTemplate/parties/payment.ts'
import { shortDate } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { Avatar } from '#kit/pictures/Avatar.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'
import { licenceLine } from '../counter/billLayout.ts'
import type { PharmacyStore } from '../kind.ts'
import { type Distributor, nextMonthlyDate, type PharmacyCustomer } from './party.ts'
/** Red while something is owed. */
export function Balance({ amount }: { amount: number }) {
  return (
    <Text size="name" tone={isDue(amount) ? 'danger' : 'success'} oneLine>
      <Money amount={amount} />
    </Text>
  )
}

export function wasooliSheet(books: PharmacyStore, { uid: party, name }: PharmacyCustomer): Promise<unknown> {
  const uid = books.kind.families.payments.newId()
  const due = customerBalance(books, party)
  return openPaymentSheet({
    title: `Wasooli — ${name}`,
    subtitle: `${due < 0 ? 'Advance jama' : 'Udhaar baqi'}: ${money(Math.abs(due))}`,
    due,
    back: backWays.cust,
    methods: paymentMethods,
    without: ['ref', 'date'],
    texts: { amount: 'Raqam', note: 'Note (optional)' },
    save: (typed) => books.db.addPayment(uid, { ...typed, date: Date.now(), kind: 'cust', party }),
  })
}

export function distributorPaymentSheet(books: PharmacyStore, { uid: party, name }: Distributor): Promise<unknown> {
  const uid = books.kind.families.payments.newId()
  const due = supplierBalance(books, party)
  return openPaymentSheet({
    title: `Payment dein — ${name}`,
    subtitle: `${due < 0 ? 'Advance diya hua' : 'Dena hai'}: ${money(Math.abs(due))}`,
    due,
    back: backWays.sup,
    methods: paymentMethods,
    texts: { amount: 'Raqam', ref: 'Ref / TRX #', note: 'Note (salesman ko diya...)', save: 'Save payment' },
    save: (typed) => books.db.addPayment(uid, { ...typed, kind: 'dist', party }),
  })
}

export async function showStatement(books: PharmacyStore, make: () => ReceiptData): Promise<void> {
  await untilLoaded(books)
  const receipt = { ...make(), tagline: licenceLine(books) || kinds.medical.tagline }
  await openPaperSheet(books.shop, { receipt }, { style: 'a4' })
}

/** A customer as the content of a list's row. */
export function CustomerTile({ books, customer }: { books: PharmacyStore; customer: PharmacyCustomer }) {
  const { uid, name, phone, kind } = customer
  const next = nextMonthlyDate(customer)
  return (
    <>
      <Avatar name={name} size={38} tone={kind === 'clinic' ? 'violet' : 'kind'} />
      <TwoLineText
        title={name}
        sub={dotted(phone, next > 0 && `agli dawai ${shortDate(next)}`, kind === 'clinic' && 'Clinic')}
      />
      <Balance amount={customerBalance(books, uid)} />
    </>
  )
}
