import { backWays, openPaymentSheet } from '#editions/shared/ledger/openPaymentSheet.tsx'
import { sendPaper } from '#editions/shared/papers/paper.tsx'
import { Dropdown } from '#kit/fields/Dropdown.tsx'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'
import { type TradeStore, untilLoaded } from '../BooksStore.ts'
import { customerBalance, customerName, customerSites, supplierBalance, supplierName } from './balances.ts'
import { booksPaymentReceipt } from './khataPapers.ts'
import { methodLabel, paymentMethods } from './payment.ts'

/** Takes money from a customer, for one vehicle or site if one is given, or pays a supplier. Then offers the receipt. */
export async function recordPartyPayment(books: TradeStore, side: 'cust' | 'sup', party: string, site = '') {
  if (site) await untilLoaded(books)
  const isSupplier = side === 'sup'
  const balance = (isSupplier ? supplierBalance : customerBalance)(books, party)
  // Of one site no more is due than of the whole khata, and what can go back is what that has.
  const due = site && balance > 0 ? Math.min(Math.max(customerBalance(books, party, site), 0), balance) : balance
  const sites = isSupplier ? [] : customerSites(books, party)
  const siteChoices = ['', ...sites].map((value) => ({ value, label: value || 'Poora khata' }))
  const uid = books.kind.families.payments.newId()
  const payment = await openPaymentSheet({
    title: isSupplier ? 'Supplier ko payment' : 'Wasooli (payment li)',
    subtitle: `${(isSupplier ? supplierName : customerName)(books, party)} • ${due < 0 ? 'advance' : 'baqi'} ${money(Math.abs(due))}`,
    due,
    back: backWays[side],
    methods: paymentMethods,
    more: { site },
    moreFields: ({ values, set }) =>
      sites.length > 0 && (
        <Dropdown
          label={books.kind.words.site}
          choices={siteChoices}
          value={values.site}
          onChange={(site) => set({ site })}
        />
      ),
    save: (typed) => books.db.addPayment(uid, { ...typed, kind: side, party }),
  })
  if (!payment) return
  const wantsReceipt = await confirm({
    title: 'Payment save ho gayi',
    text: `${money(Math.abs(payment.amount))} • ${methodLabel(payment.method)}\nRaseed WhatsApp par bhejein?`,
    yes: 'Raseed bhejein',
    no: 'Nahi',
  })
  if (wantsReceipt) await sendPaper(books.shop, { receipt: booksPaymentReceipt(books, payment) }, 'thermal80')
}
