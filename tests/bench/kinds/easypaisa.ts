/*
 * Seeds a wallet shop with accounts and 300,000 transactions, and describes the screens, search,
 * save and reports to be timed on it. Charges are quoted from the default table and the profit is
 * worked out from that quote, so the seeded sums follow the same functions as the edition. The
 * accounts are written first, since each transaction copies the id and name of one of them. Steps
 * that open a screen give a way back, so that the next one finds its button.
 */
import { defaultChargesTable, quoteCharges } from '#editions/shared/wallet/chargesTable.ts'
import { walletProfit, walletTxs } from '#editions/shared/wallet/walletTx.ts'
import { bankCatalogue } from '#editions/wallet/accounts/bankCatalogue.ts'
import { walletAccounts } from '#editions/wallet/accounts/walletAccount.ts'
import { back, button } from '../controls.ts'
import type { KindBench } from '../KindBench.ts'

const count = 300_000
const names = ['Imran', 'Sana', 'Bilal', 'Nadia', 'Kashif']
/**
 * Sale and buy are listed twice, so with an even pick each of them comes up in two of seven
 * transactions.
 */
const kinds = ['sale', 'buy', 'sale', 'buy', 'transfer', 'bill', 'load'] as const

export const bench: KindBench = {
  shop: '300,000 transactions on 8 accounts, 9,000 customers',
  fill({ add, pick, timeOf }) {
    // The keys are named as in a transaction, so one account can be spread straight into it.
    // pick(8) below counts on the catalogue having at least eight entries.
    const accounts = bankCatalogue.slice(0, 8).map(({ code, name, kind }, at) => ({
      accountId: add(walletAccounts, { code, name, kind, openingBalance: 1e8 }, 1, `account${at}`),
      accountName: name,
    }))
    for (let number = 1; number <= count; number++) {
      const createdAt = timeOf(number, count)
      // Amounts are whole hundreds starting at 100. The customer number is drawn once because both
      // name and phone come from it.
      const [type, amount, customer] = [kinds[pick(kinds.length)], 100 + 100 * pick(60), pick(9_000)]
      // walletProfit takes the type, the amount and the quoted charges together, so they are
      // joined before the profit is worked out.
      const money = { type, amount, ...quoteCharges(defaultChargesTable, type, amount) }
      // Customer 7 is "Bilal 7" with phone 03000000007 in every row, so one person's rows belong
      // together. About one sale in a hundred is owed in full.
      const tx = {
        ...money,
        ...accounts[pick(8)],
        profit: walletProfit(money),
        udhaar: type === 'sale' && pick(100) === 0 ? amount : 0,
        customerName: `${names[customer % 5]} ${customer}`,
        phone: `0300${String(customer).padStart(7, '0')}`,
        tid: String(40_000_000_000 + number),
        createdAt,
      }
      add(walletTxs, { ...tx, note: '', cnic: '', cat: '', toAccountId: '', toAccountName: '' }, createdAt)
    }
  },
  mainJob: { button: 'Sale (Bhejna)', ready: '[data-label="Raqam"]' },
  search: {
    // The search field is inside the dialog, so typing has to wait until that is open.
    async prepare(page) {
      await page.keyboard.press('Alt+c')
      await page.getByRole('dialog').waitFor()
    },
    words: ['imran', 'nadia', 'kashif'],
    results: '[role="dialog"] [data-highlighted]',
  },
  save: {
    async prepare(page, round) {
      // The message of the save before must be gone first. Waiting for hidden also succeeds when
      // the text was never there, as in a first round.
      await page.getByText('Paise bhej diye!').waitFor({ state: 'hidden' })
      await page.locator('[data-label="Raqam"]').fill('2500')
      // Seeded ids end at 40,000,300,000, so these numbers meet none of them, and the round keeps
      // them apart from each other.
      await page.locator('[data-label="TID"]').fill(String(50_000_000_000 + round))
    },
    press: 'Control+Enter',
    shows: 'save ho gayi',
  },
  menu: {
    Udhaar: { press: button(/^Udhaar$/), shows: 'Aakhri ', leave: back },
    Customers: { press: button(/^Customers/), shows: 'Aakhri ', leave: back },
    Ledger: { press: button(/^Ledger/), shows: 'Aakhri balance', leave: back },
    'Daily Closing': { press: button(/^Daily Closing/), shows: 'Subah ka cash', leave: back },
    'Munafa Report': { press: button(/^Munafa Report/), shows: 'Din ba din', leave: back },
    Transactions: { press: button(/^Transactions/), shows: 'Kul kaam', leave: (page) => button(/^Home/)(page).click() },
  },
  reports: {
    'Munafa Report': {
      prepare: (page) => button(/^Munafa Report/)(page).click(),
      press: button(/^All Time$/),
      shows: 'Safi munafa • All Time',
      leave: back,
    },
    'the cash ledger': {
      // Two clicks are needed: the ledger list, then the cash account within it. The time range is
      // pressed there.
      async prepare(page) {
        await button(/^Ledger/)(page).click()
        await button(/^Cash •/)(page).click()
      },
      press: button(/^All Time$/),
      shows: 'Cash • All Time',
      leave: back,
    },
  },
}
