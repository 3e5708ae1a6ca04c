import { shortcutMenu } from '#kit/shortcuts/shortcuts.ts'

export const checkoutShortcuts = shortcutMenu('CheckOut', 'Paise lete waqt', {
  'co.confirm': ['Confirm Sale', 'F9'],
  'co.customer': ['Customer', 'F2'],
  'co.method': ['Payment Method', 'F3'],
  'co.discount': ['Discount', 'F4'],
  'co.cash': ['Cash Received', 'F6'],
  'co.split': ['Split payment', 'F7'],
})
