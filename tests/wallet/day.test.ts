/*
 * Plays a wallet agent's working day through the screens and checks the totals it ends on. The
 * helpers run in a fixed order on one running shop, each building on the entries of those before
 * it: accounts, queue, other entries, corrections, closing. The main test then restarts the
 * program, compares reports and ledger with the same figures, and tries the closed day before and
 * after reopening it. A shorter second test enters a single wallet purchase in a general store.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { phoneShop as runningShop, type PhoneShop as User } from '../mobile/phoneShop.ts'
import { signUp, type } from '../openProgram.ts'

const home = 'Aaj ka Munafa'

/**
 * Fits only entries that save without a question, because it waits until no dialog is visible.
 * Where a warning is expected, the callers press Control+s themselves and answer it.
 */
async function save({ page }: User) {
  await page.keyboard.press('Control+s')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
}

/** 50,000 in the drawer, 100,000 with EasyPaisa and 20,000 with HBL. */
async function openAccounts(user: User) {
  const { page, press, fill } = user
  await press('Apne accounts add karein')
  await press('Opening 0')
  await fill({ 'Opening cash': '50000' })
  await save(user)
  for (const [name, number, opening] of [
    ['EasyPaisa', '0345-0000001', '100000'],
    ['HBL', '', '20000'],
  ]) {
    await press(name)
    await user.heading('Naya Account')
    await fill({ 'Account / mobile number': number, 'Shuru ka balance (opening)': opening })
    // The double click must still open one account: a second EasyPaisa or HBL would push the total
    // below past 50,000 + 100,000 + 20,000 = 170,000.
    await page.getByRole('button', { name: 'Account save karein' }).dblclick()
    await user.heading('Accounts & Banks')
  }
  await user.reads('170,000')
  await press('Home')
}

/** Six customers in a row, by keyboard. The first one's comes from his message, and he pays 3,000 of 5,100. */
async function serveQueue(user: User) {
  const { page } = user
  const keys = async (...all: string[]) => {
    for (const key of all) await page.keyboard.press(key)
  }
  const amountField = page.locator('[data-label="Raqam"]')
  // who types on at once loses no digit and no key
  const next = async (typed: string) => {
    await page.keyboard.type(typed)
    await keys('Control+Enter', 'Control+Enter')
  }
  await user.press('Sale (Bhejna)')
  await amountField.waitFor()
  await keys('Alt+v')
  await user.fill({
    'Receipt / SMS ka text': 'Rs. 5,000.00 sent to Ali Raza 0300-1112223 via easypaisa. Trx ID 111222333',
  })
  await user.press('Form mein bharein')
  await user.sees('Bhar diya: Raqam, TID, Mobile, Naam')
  await keys('Alt+u')
  await page.keyboard.type('3000')
  // The receipt's 5,000 and a fee of 100 make 5,100; with 3,000 paid now, 2,100 stay owed.
  await user.reads('Udhaar (baqi) 2,100')
  await user.hasNoSeriousFault()
  await keys('Control+Enter')
  await expect.poll(() => amountField.inputValue()).toBe('')
  await keys('Alt+q')
  await next('2500')
  await keys('Alt+q', 'Alt+a')
  await next('15000')
  await keys('Alt+q', 'Alt+a')
  // This entry repeats the TID of the first customer's receipt, which brings up the warning. It is
  // saved all the same, and its amount is corrected later.
  await type(page, '3000', '', '', '111222333')
  await keys('Control+Enter')
  await user.sees('Ye TID pehle bhi likha hai!')
  await user.press('Phir bhi save karein')
  await expect.poll(() => amountField.inputValue()).toBe('')
  await keys('Alt+q')
  await next('1000')
  await keys('Alt+q')
  await type(page, '10000', '30')
  // Control+p saves as well as prints: the later balances include this 10,000 and its cost of 30.
  await keys('Control+p')
  await expect.poll(user.printed).toEqual(['Balance Khareed'])
}

async function makeEntries(user: User) {
  const { press, fill } = user
  await press(/^Apna Transfer/)
  await fill({ Raqam: '8000', 'Fee / kharcha (agar laga)': '10' })
  await press(/^HBL •/)
  await save(user)
  for (const [tile, amount] of [
    [/^Commission Entry/, '500'],
    [/^Kharcha$/, '200'],
  ] as const) {
    await press(tile)
    await fill({ Raqam: amount })
    await save(user)
  }
  await press(/^Cash Jama\/Nikala/)
  await press('Nikala')
  await fill({ Raqam: '300' })
  await save(user)

  await press('Udhaar')
  await user.reads('Kul udhaar: 2,100')
  await user.page.getByText('Ali Raza', { exact: true }).click()
  await user.heading('Ali Raza')
  await press('Wasooli')
  await user.reads('Is customer ka baqi udhaar: 2,100')
  await fill({ Raqam: '1500' })
  await save(user)
  // 2,100 owed less the 1,500 just collected.
  await user.reads('Baqi udhaar 600')
  await user.leave('Ali Raza', 'Udhaar (khata)')
}

const openRow = ({ page }: User, title: string) => page.getByText(title).filter({ visible: true }).first().click()

/** The bill was 3,500, and the load never went. */
async function correct(user: User) {
  await user.press('Transactions')
  await user.heading('Transactions')
  await openRow(user, 'Bill Payment • EasyPaisa')
  await user.press('Edit')
  await user.heading('Bill Payment (Edit)')
  await user.fill({ Raqam: '3500' })
  await user.page.keyboard.press('Control+s')
  // The edited bill still shares its TID with the first sale, so the question about saving anyway
  // comes again.
  await user.press('Phir bhi save karein')
  await user.heading('Transactions')
  await openRow(user, 'Mobile Load • EasyPaisa')
  await user.press('Delete')
  await user.sees('hamesha ke liye')
  await user.press('Delete')
  // With the load of 1,000 deleted and the bill raised from 3,000 to 3,500, the turnover is 5,000
  // + 2,500 + 15,000 + 3,500 = 26,000.
  await user.reads('26,000')
  await user.press('Home')
}

/**
 * Profit is 470 in fees plus 500 commission, less 200 expense and 40 in costs (10 for the
 * transfer, 30 for the balance bought), which makes 730. HBL is 20,000 - 15,000 + 8,000 = 13,000.
 * These figures are read before the closing and again after the restart, so a change to any amount
 * above must be carried through here.
 */
const figures = ['730 4 transactions • 26,000 ka kaam', '60,840', 'EasyPaisa 95,990', 'HBL 13,000']

async function closeDay(user: User) {
  await user.press(/^Daily Closing/)
  await user.fill({ 'Galle ka cash gin kar band karein': '60800' })
  // The count of 60,800 is 40 below the 60,840 that the book expects.
  await user.reads(...figures, 'SHORT: 40 kam hain')
  await user.hasNoSeriousFault()
  await user.press('Din band karein')
  await user.press(/^Haan, band karein/)
  await user.reads('Farq SHORT 40')
  await user.press('Print')
  await expect.poll(user.printed).toContain('Daily Closing')
  await user.leave('Daily Closing')
}

async function download(user: User, button: string): Promise<Buffer> {
  // The wait begins before the press and is awaited after it, because a download that starts at
  // once would otherwise be missed.
  const file = user.page.waitForEvent('download')
  await user.press(button)
  return readFileSync(await (await file).path())
}

test("a wallet agent's day adds up, stays after a restart, and is locked until it is reopened", async () => {
  const user = runningShop()
  await user.start()
  await signUp(user.page, 'EasyPaisa / JazzCash Shop', home)
  await openAccounts(user)
  await serveQueue(user)
  await makeEntries(user)
  await correct(user)
  await closeDay(user)

  // Starting again makes the figures come from what was stored, not from what the screens still
  // held.
  await user.start()
  await user.reads(...figures)
  await user.press('Reports')
  await user.reads('Ab tak kul baqi udhaar 600', 'Laagat / fee − 40')
  await user.hasNoSeriousFault()
  // The row holds amount 5,000, fee 100, udhaar 2,100 and profit 100. The mobile number is written
  // as a text formula, so that a spreadsheet keeps its leading zero.
  expect(String(await download(user, 'Excel'))).toContain(
    ',"Sale (Bhejna)","EasyPaisa","",5000,100,0,0.00,2100,100.00,"Ali Raza","=""03001112223""","","111222333","",""\n',
  )
  expect(String(await download(user, 'PDF'))).toMatch(/^%PDF/)
  await user.press(/^Cash in hand/)
  // 50,000 + 23,820 - 12,980 = 60,840. Selling on udhaar adds only the cash really paid, so the
  // first sale counts here with 3,000 and the later collection with 1,500.
  await user.reads('Shuru ka balance 50,000 Aaya (+) 23,820 Gaya (-) 12,980 Aakhri balance 60,840')
  await user.hasNoSeriousFault()
  await user.leave('Ledger', 'Reports')

  await user.press('Kharcha')
  await user.fill({ Raqam: '30' })
  await user.page.keyboard.press('Control+s')
  // The closed day refuses the expense, and it is cancelled. Had it been kept, the end of this
  // test would find 30 taken off twice.
  await user.sees('Is din ki closing ho chuki hai')
  await user.press('Cancel')
  await user.press(/^Daily Closing/)
  await user.press('Din dobara kholein')
  await user.press('Kholein')
  await user.sees('Din band karein')
  await user.leave('Daily Closing')
  await user.press('Kharcha')
  await user.fill({ Raqam: '30' })
  await save(user)
  // One expense of 30 turns 730 into 700 and 60,840 into 60,810. The drawer goes on from the
  // computed cash, not from the 60,800 that was counted.
  await user.reads('700 4 transactions', '60,810')
})

test('a general store with the wallet as an add-on keeps a wallet book from its drawer', async () => {
  const user = runningShop()
  user.addOn('easypaisa')
  await user.start()
  await signUp(user.page)
  await user.open('Nayi Transaction')
  await user.press('Account add karein')
  await user.press('JazzCash')
  await user.press('Account save karein')
  await user.press('Buy')
  await user.fill({ Raqam: '1000' })
  await user.page.keyboard.press('Control+s')
  // The new shop has no cash entered, so paying out 1,000 would take the drawer below zero; the
  // agent has to confirm it.
  await user.sees('Galle ka cash minus ho jayega')
  await user.press('Haan, save karein')
  await user.open('Accounts / Banks')
  await user.page.getByText('Wallet', { exact: true }).click()
  await user.reads('Aakhri balance 1,000')
})
