import { accepted } from '#core/database/refusal.ts'
import { dotted } from '#core/formats/texts.ts'
import { dateText } from '#kit/formats/dateText.ts'
import { money } from '#kit/formats/money.ts'
import { confirmDelete } from '#kit/overlays/confirm.tsx'
import type { BooksStore } from '../BooksStore.ts'
import { customerName, supplierName } from './balances.ts'
import { type BooksPayment, methodLabel } from './payment.ts'

/** Takes back a payment that was entered by mistake, or a cheque that bounced: the money is owed again. */
export async function askToDeletePayment(books: BooksStore, payment: BooksPayment): Promise<void> {
  const { uid, kind, party, amount, date, method, ref } = payment
  const name = (kind === 'cust' ? customerName : supplierName)(books, party)
  const text = `${dotted(name, money(Math.abs(amount)), methodLabel(method), ref, dateText(date))}\nYe raqam dobara khate mein jud jaye gi.`
  if (!(await confirmDelete({ title: 'Payment delete?', text }))) return
  accepted(await books.db.deletePayment(uid))
}
