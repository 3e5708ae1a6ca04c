import type { Page } from 'playwright-core'
import { test } from 'vitest'
import { phoneShop as runningShop } from '../mobile/phoneShop.ts'
import { focusIn, press, shows, typeFrom } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'

let page: Page

const dialogsClose = () => page.getByRole('dialog').waitFor({ state: 'detached' })

/** Saves the page of this title and waits until it is left. */
async function save(title: string): Promise<void> {
  await page.keyboard.press('Control+s')
  await page.getByRole('heading', { level: 1, name: title }).waitFor({ state: 'hidden' })
}

async function typeOpening(balance: string): Promise<void> {
  await page.getByLabel('Shuru ka balance').press('Control+a')
  await page.keyboard.type(balance)
}

async function openAccounts(): Promise<void> {
  await press(page, 'Apne accounts add karein')
  await press(page, 'Opening 0')
  await typeFrom(page, 'Opening cash', '20000')
  await dialogsClose()
  await press(page, 'EasyPaisa')
  await focusIn(page, 'Account / mobile number')
  await typeOpening('50000')
  await save('Naya Account')
  await shows(page, 'Kul paisa (cash + accounts) PKR 70,000')
}

/** What Imran owes from before moves no money. */
async function enterOldDebt(): Promise<void> {
  await press(page, 'Home')
  await press(page, 'Udhaar')
  await press(page, 'Purana udhaar')
  await typeFrom(page, 'Customer ka naam', 'Imran', '', '2000')
  await page.keyboard.press('Control+s')
  await dialogsClose()
  await shows(page, 'Kul udhaar: PKR 2,000')
}

async function buyBalance(): Promise<void> {
  await press(page, 'Home')
  await press(page, 'Accounts & Banks')
  await press(page, 'JazzCash')
  await focusIn(page, 'Account / mobile number')
  await save('Naya Account')
  await press(page, 'Home')
  await press(page, 'Balance Khareed')
  await focusIn(page, 'Raqam')
  await page.keyboard.press('Alt+a')
  await type(page, '10000', '30')
  await save('Balance Khareed')
  await shows(page, 'JazzCash PKR 10,000')
}

async function sendOnUdhaar(): Promise<void> {
  await press(page, 'Sale (Bhejna)')
  await typeFrom(page, 'Raqam', '5000', '')
  await page.keyboard.type('Imran')
  await page.keyboard.press('Alt+u')
  await focusIn(page, 'Abhi kitne diye')
  await page.keyboard.type('3000')
  await save('Sale (Bhejna)')
  await press(page, 'Udhaar')
  await shows(page, 'Kul udhaar: PKR 4,100')
  await press(page, 'Wasooli')
  await typeFrom(page, 'Customer ka naam', 'imran', '', '11000')
  await page.keyboard.press('Control+s')
  await shows(page, 'Udhaar se zyada?')
  // an Enter too many takes no money that was mistyped
  await page.keyboard.press('Enter')
  await page.getByLabel('Raqam', { exact: true }).filter({ visible: true }).last().fill('1100')
  await page.keyboard.press('Control+s')
  await shows(page, 'Kul udhaar: PKR 3,000')
}

// On paper: 20,000 in the drawer and 50,000 with EasyPaisa. Imran owes 2,000. A new account with JazzCash gets 10,000 for
// cash, which costs 30. Imran sends 5,000 for 100 and pays 3,000 of it, and later 1,100 more. So he owes 3,000, 45,000 and
// 10,000 are in the accounts and 14,070 in the drawer, and 70 are earned.
test("a wallet agent's first hour, by keyboard, ends on the figures of its paper account", async () => {
  const user = runningShop()
  await user.start()
  page = user.page
  await signUp(page, 'EasyPaisa / JazzCash Shop', 'Aaj ka Munafa')
  await openAccounts()
  await enterOldDebt()
  await buyBalance()
  await sendOnUdhaar()

  await press(page, 'Home')
  await press(page, 'Daily Closing')
  await focusIn(page, 'Galle ka cash')
  await shows(page, 'Safi munafa PKR 70', 'EasyPaisa PKR 45,000 JazzCash PKR 10,000 Cash in hand PKR 14,070')
  await typeFrom(page, 'Galle ka cash', '14070')
  await page.keyboard.press('Control+s')
  await shows(page, 'gina hua PKR 14,070. Barabar hai.')
  await type(page, '')
  await shows(page, 'Ye din band hai')
})
