/*
 * Checks the label and the module that `classifyActivity` gives for typical actions, for capitals
 * and for an empty action.
 */
import { expect, test } from 'vitest'
import { classifyActivity } from './classifyActivity.ts'

// Several rows hold the order of the tables in place: `ticket_refund` must meet `refund` before
// `ticket`, and `voucher_del` must meet `voucher` before `_del`.
test.each([
  ['ticket_add', 'Ticket Issued', 'tickets'],
  ['TICKET_REISSUE', 'Ticket Updated', 'tickets'],
  ['ticket_refund', 'Refund', 'tickets'],
  ['ticket_pay', 'Payment / Ledger', 'tickets'],
  ['client_pay_del', 'Client Pay Deleted', 'clients'],
  ['voucher_del', 'Hotel Voucher', 'vouchers'],
  ['ev_voucher', 'Hotel Voucher', 'dashboard'],
  ['ev_add', 'EV Add', 'dashboard'],
  ['quick_fx', 'Currency Exchange', 'currency'],
  ['supplier_pay', 'Payment / Ledger', 'suppliers'],
  ['2fa_reset_all', '2FA Reset All', 'users'],
  ['backup', 'Backup', 'settings'],
  ['doc_del', 'Doc Deleted', 'invoices'],
  ['', 'Other', 'dashboard'],
])('"%s" is shown as %s and leads to %s', (action, label, module) => {
  expect(classifyActivity(action)).toMatchObject({ label, module })
})
