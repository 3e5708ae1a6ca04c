/*
 * Plays a shopkeeper's day in the running program and compares the screens with sums worked out by
 * hand. The steps of the first test share one shop and build on each other: a phone taken in by
 * one is sold, returned or counted by a later one, so a changed amount or order also changes the
 * texts in `checkBooks`. That check runs twice, before and after the program is started again. The
 * second test follows laptops, known by serial number instead of IMEI, through stock, bill and day
 * closing in a computer shop with the add-on.
 */
import { expect, test } from 'vitest'
import { signUp, type } from '../openProgram.ts'
import { type PhoneShop, phoneShop } from './phoneShop.ts'

const imei = {
  nova: '356789012345672',
  first: '356789012345680',
  second: '356789012345698',
  used: '490154203237518',
  listed: '356938035643809',
  traded: '352099001761481',
  old: '357805023984942',
}
/**
 * The heading of a bill's page is its number, such as `K7M-12`. It is passed to `leave` wherever a
 * sale ends on its bill.
 */
const bill = /^\w{3}-\d+$/

async function chooseFile(user: PhoneShop, button: string | RegExp, name: string, mimeType: string, buffer: Buffer) {
  // The wait begins before the click, and is awaited only after it. Begun later, it could miss the
  // event.
  const chooser = user.page.waitForEvent('filechooser')
  await user.page.getByRole('button', { name: button }).click()
  await (await chooser).setFiles({ name, mimeType, buffer })
}

/** One phone for 30,000, of which 10,000 are paid; two for 20,000 each on udhaar; a used one for 8,000; one from a file. */
async function takeInPhones(user: PhoneShop) {
  const { page, press, fill, sees } = user
  await press('Purchase')
  await user.heading('Mobile add (IMEI)')
  await user.scan(imei.nova)
  await press('Kuch diye')
  await fill({
    Model: 'Nova 5',
    'Khareed qeemat': '30000',
    'Sale qeemat': '35000',
    'Supplier naam': 'Bashir',
    'Abhi kitne diye': '10000',
  })
  await fill({ 'RAM (6GB)': '8GB', 'Storage (128GB)': '128GB', 'Rang (color)': 'Black' })
  await page.keyboard.press('Control+s')

  await user.open('Supplier se kai mobile')
  await fill({
    'Model (misal: Redmi 13C)': 'Star 13',
    'Khareed (har mobile)': '20000',
    'Sale qeemat': '23000',
    'Supplier naam': 'Bashir',
  })
  await press('Udhaar')
  // Four scans make two rows: `first` is read twice, and `nova` is in stock already from the
  // purchase above.
  await user.scan(imei.first, imei.first, imei.nova, imei.second)
  await sees(`2. ${imei.second}`)
  // A double click must save the load once. A second one would show in the stock and in the 60,000
  // owed to Bashir.
  await page.getByRole('button', { name: /^2 mobile save/ }).dblclick()

  await user.open('Purana Phone Khareedein')
  await fill({
    Model: 'Nova 2',
    'IMEI 1 (15 hindse)': imei.used,
    'Kitne mein liya': '8000',
    Naam: 'کامران علی',
    CNIC: '36302-1234567-1',
  })
  await chooseFile(user, 'CNIC (aage)', 'card.png', 'image/png', await page.screenshot())
  // Saving waits until the picture is shown in the button, so that it has been taken in before the
  // form goes off.
  await page.getByRole('button', { name: 'CNIC (aage)' }).locator('img').waitFor()
  await press('Save')
  await press('Haan, banayein')

  await user.open('Excel se Mobiles')
  // Only the first row can be imported: the second has an IMEI that is in stock, the third one of
  // three digits. Hence `Import (1)`.
  const rows = `MODEL,imei1,Khareed\nNova 3,${imei.listed},14000\nNova 5,${imei.nova},1\nNova 3,123,1`
  await chooseFile(user, /^File chunein/, 'phones.csv', 'text/csv', Buffer.from(rows))
  await sees('pehle se stock mein hai (Nova 5)')
  await press('Import (1)')
}

/** 37,000 less a phone of 5,000 and 2,000 in advance, over six months; 5,000 and 2,500 of it come in. */
async function sellOnInstallments(user: PhoneShop) {
  const { page, press, fill } = user
  await user.open('Mobile Sale (IMEI)')
  await user.heading('Mobile Sale')
  await user.scan(imei.nova, imei.nova)
  await page.getByRole('switch', { name: 'Purana phone exchange mein' }).press('Space')
  await fill({
    Qeemat: '37000',
    'Purane phone ka model': 'Star 9',
    'Kitne ka liya': '5000',
    'Mobile no.': '0300-1112223',
    'Customer naam': 'Ali Raza',
  })
  // The scan goes to the field of the old phone, not to the phone being sold.
  await page.getByLabel('IMEI', { exact: true }).focus()
  await user.scan(imei.traded)
  await press('12 mahine')
  await press('Qist')
  await fill({ 'Advance (down payment)': '2000', 'Customer CNIC': '36302-7654321-9' })
  // 37,000 - 5,000 for the old phone - 2,000 in advance = 30,000, and 30,000 / 6 = 5,000.
  await user.reads('Qist: 30,000 / 6 mahine = 5,000 har mahine')
  await user.hasNoSeriousFault()
  await page.keyboard.press('Control+s')
  // Pressed twice on purpose: the khata must still show 30,000 from one bill.
  await page.keyboard.press('Control+s')
  await user.reads('Ali Raza ke khate mein: 30,000')
  await user.leave(bill, 'Mobile Sale')

  await user.open('Qist (Installments)')
  await page.getByText('Ali Raza • Nova 5').click()
  // 30,000 - 5,000 = 25,000, then - 2,500 = 22,500. The second payment fills half an installment,
  // so the page shows 2,500 / 5,000 and `checkBooks` later finds 1/6 paid.
  for (const [amount, left] of [
    ['5000', '25,000'],
    ['2500', '22,500'],
  ]) {
    await press('Qist wasool karein')
    await fill({ Raqam: amount })
    await page.keyboard.press('Control+s')
    await user.reads(`Baqi raqam ${left}`)
  }
  await user.reads('2,500 / 5,000')
  await user.leave('Ali Raza', 'Qist (Installments)')
}

/**
 * The phone has to be back in stock at the end, because `takeBackForOldPhone` sells the same IMEI
 * again. A returned sale adds nothing to the day's figures.
 */
async function sellAndTakeBack(user: PhoneShop) {
  await user.open('Mobile Sale (IMEI)')
  await user.heading('Mobile Sale')
  await user.page.keyboard.press('Alt+m')
  await user.page.getByRole('dialog').waitFor()
  // The last five digits, 45680, are enough to find the phone.
  await type(user.page, imei.first.slice(-5))
  await user.sees('Aur mobile')
  await user.page.keyboard.press('Control+s')
  await user.press(/^Return/)
  await user.page.getByRole('dialog').getByRole('button').last().press('Enter')
  await user.sees('RETURNED')
  await user.leave(bill, 'Mobile Sale')
}

/** For 23,000, of which an old phone made 3,000. Both come back, and the page says so before the press. */
async function takeBackForOldPhone(user: PhoneShop) {
  const { page, press, fill } = user
  await user.open('Mobile Sale (IMEI)')
  await user.heading('Mobile Sale')
  await user.scan(imei.first)
  await page.getByRole('switch', { name: 'Purana phone exchange mein' }).press('Space')
  await fill({ 'Purane phone ka model': 'Star 2', 'Kitne ka liya': '3000' })
  await page.getByLabel('IMEI', { exact: true }).fill(imei.old)
  await page.keyboard.press('Control+s')
  await user.leave(bill, 'Mobile Sale')
  await user.open('Return / Exchange')
  await user.heading('Exchange / Return')
  await user.scan(imei.first)
  await press('Sab wapas')
  // 23,000 - 3,000 for the old phone = 20,000 that was paid in cash. Money and old phone both go
  // back, so neither the drawer nor the stock of five phones in `checkBooks` changes.
  await user.reads('Customer ko wapas 20,000', 'Exchange wala phone wapas dein: Star 2')
  await page.keyboard.press('Control+s')
  await user.reads('Customer ko wapas dein: 20,000')
  await press('Home')
}

/** 3,000 with a screen that cost 1,500; 1,000 of it in advance. */
async function repairPhone(user: PhoneShop) {
  const { page, press, fill } = user
  await press('Accessories')
  await press('Add Product')
  await page.getByLabel('Product Name').fill('Screen Nova')
  await page.getByLabel('Purchase Rate').fill('1500')
  await page.getByLabel('Selling Rate').fill('2500')
  // One of the five screens goes into the repair, which leaves the 4 Pcs that `checkBooks` reads.
  await fill({ 'Stock (Pcs)': '5' })
  await page.keyboard.press('Control+s')
  await user.heading('Products')
  await press('Home')

  await user.open('Repair Jobs')
  await press('Naya Job')
  await fill({
    'Mobile no.': '03001112223',
    'Mobile model': 'Nova 1',
    Charges: '3000',
    Advance: '1000',
    'PIN / password': '7391',
  })
  await fill({ 'Masla (misal: screen toot gayi)': 'Screen toot gayi', 'Technician ka naam': 'Waqas' })
  // The customer is recognised from `sellOnInstallments` by his number, although it was written
  // with a dash there. This step must therefore follow that one.
  await user.reads('Purana customer: 1 bill (37,000) • 1 mobile: Nova 5 • Qist baqi 22,500')
  // Enter on its way through the fields checks nothing off and sets no day
  for (const [label, next] of [
    ['PIN / password', 'Technician commission'],
    ['Wapsi ki tareekh', 'Charges'],
  ]) {
    await page.getByLabel(label).press('Enter')
    // Waits until the focus has reached the next field, which shows that Enter only moved on.
    await page.getByLabel(next).and(page.locator(':focus')).waitFor()
  }
  for (const name of [
    'Nuqta 1',
    'Nuqta 5',
    'Nuqta 6',
    'Touch',
    'Display',
    'Display: Theek',
    'SIM',
    'Kal',
    '30 din',
    'Part lagayein',
  ])
    await press(name)
  await page.getByRole('dialog').getByText('Screen Nova').click()
  // 3,000 - 1,000 in advance = 2,000 still to pay, and 3,000 - 1,500 for the screen = 1,500
  // profit.
  await user.reads('Baqi: 2,000 • Laagat: 1,500 • Munafa: 1,500')
  await user.hasNoSeriousFault()
  await press('Save')
  await user.leave(bill)
  await press('Deliver karein')
  await user.reads('Ab lena hai 2,000')
  await press('Deliver + bill')
  await user.leave(bill)
  await press('Sab')
  await page.getByText('#1 • Nova 1').click()
  await user.reads('Baqi: 0 • Laagat: 1,500')
  await user.leave(/^Job/, 'Repair Jobs')
}

/** A load of 1,000 that earns 25, and a service of 1,500 that costs 400 in cash. */
async function sellLoadAndService(user: PhoneShop) {
  await user.open('Load / SIM')
  await user.press('Naya load')
  await user.fill({ Raqam: '1000' })
  await user.page.keyboard.press('Control+s')
  await user.reads('Jazz: 1,000 • +25')
  await user.leave('Load / SIM')
  await user.open('Services (Windows')
  await user.press('Nayi service')
  // 1,500 - 400 = 1,100, which counts both as profit and as cash in the reports.
  await user.fill({ 'Charges (customer se)': '1500', 'Kharcha / server cost (agar hai)': '400' })
  await user.press('Save + bill')
  await user.leave(bill, 'Services')
}

async function checkBooks(user: PhoneShop) {
  // Each row gives the tile to open, the title by which the page is left, and the texts to be
  // found on it. The sale of 42,500 is 37,000 + 3,000 + 1,000 + 1,500; the two sales taken back
  // are not in it. The drawer holds the 20,000 of the morning - 3,400 = 16,600.
  const pages: [row: string, title: string | RegExp, ...texts: string[]][] = [
    // 2 x 20,000 + 8,000 + 14,000 + 5,000
    ['Mobiles (IMEI Stock)', 'Mobiles (IMEI Stock)', 'Stock: 5 mobiles • 67,000 ki khareed • Yahan 5'],
    ['Qist (Installments)', 'Qist (Installments)', 'Kul baqi qist 22,500', '1/6 qist'],
    ['Customers Ledger', /Customers/, '22,500 to get'],
    ['Suppliers Ledger', /Suppliers/, 'Bashir', '60,000'],
    // profit 7,000 + 1,500 + 25 + 1,100; cash 2,000 + 7,500 + 3,000 + 1,000 + 1,100 - 18,000
    ['Mobile Reports', 'Mobile Reports', 'Kul sale 42,500', 'Munafa 9,625', 'Cash (safi) -3,400', 'Star 13 2 40,000'],
    ['Din Band', /^Din band/, 'Galle mein hona chahiye 16,600', 'Farq 0'],
  ]
  for (const [row, title, ...texts] of pages) {
    await user.open(row)
    await user.reads(...texts)
    await user.leave(title)
  }
  await user.press('Accessories')
  await user.reads('Screen Nova', '4 Pcs')
}

test('a day of a phone shop ends on the figures worked out by hand, also after a restart', async () => {
  const user = phoneShop()
  user.addOn('general')
  await user.start()
  await signUp(user.page, 'Mobile Shop')
  await takeInPhones(user)
  await sellOnInstallments(user)
  await sellAndTakeBack(user)
  await takeBackForOldPhone(user)
  await repairPhone(user)
  await sellLoadAndService(user)

  await user.open('Din Band')
  // The count equals what the drawer should hold, so the day closes without a difference.
  await user.fill({ 'Subah galle mein (kal ka bacha)': '20000', 'Galle mein gin kar kitne hain': '16600' })
  await user.sees('Hisaab poora hai')
  await user.press('Din band karein')
  await user.sees('Aaj ka din band ho chuka')
  await user.leave(/^Din band/)
  await checkBooks(user)
  // Nobody signs up again: the same figures must come from what was stored.
  await user.start()
  await checkBooks(user)
})

test('a computer shop with the add-on sells a laptop by its serial number', async () => {
  const user = phoneShop()
  user.addOn('mobile')
  await user.start()
  const { page, press, fill } = user
  await signUp(page, 'Computer Shop')
  await user.open('Mobiles (IMEI Stock)')
  await press('Mobile add')
  await fill({ Model: 'Laptop 840', 'Serial #': '5cg-91x7 kq', 'Khareed qeemat': '50000', 'Sale qeemat': '58000' })
  await press('Pehle se hai')
  await press(/^Save \+ agla/)
  // The emptied field shows that the laptop is saved. Typing sooner could run into the clearing of
  // the form.
  await expect.poll(() => page.getByLabel('Serial #', { exact: true }).inputValue()).toBe('')
  // The same serial number without dash and space, and in capitals, must be found as the one in
  // stock.
  await fill({ 'Serial #': '5CG91X7KQ' })
  await user.sees('Serial # 5CG91X7KQ pehle se stock mein hai (Laptop 840).')
  // the cursor may stand in the model
  await fill({ 'Serial #': '', Model: 'Laptop 840' })
  // Scanned while the cursor is in another field, the number must still arrive as the serial
  // number.
  await user.scan('5CG91X8AB')
  await fill({ 'Khareed qeemat': '51000' })
  await press(/^Save \+ agla/)
  await expect.poll(() => page.getByLabel('Serial #', { exact: true }).inputValue()).toBe('')
  await user.scan('5CG91X8EF')
  await press('Save')
  // 50,000 + 51,000 + 51,000: the third laptop is given no price and keeps that of the second.
  await user.reads('Stock: 3 mobiles • 152,000')
  await user.leave('Mobiles (Serial # Stock)')

  await press(/^Naya Bill/)
  await page.getByLabel('Item ya barcode').and(page.locator(':focus')).waitFor()
  // read twice it is still one; another of its model is chosen at the end
  await user.scan('5CG91X7KQ', '5CG91X7KQ')
  await user.sees('1 items • qty 1')
  // Chosen by its model, this laptop is on the bill without a serial number, which is why the
  // program asks for one after Confirm Sale.
  await type(page, 'Laptop 840')
  await user.sees('1 items • qty 2')
  await press(/CheckOut/)
  await user.scan('5CG91X8EF')
  // 3 x 58,000: the laptop scanned after CheckOut is the third on the bill.
  await press(/^Confirm Sale • PKR 174,000/)
  await user.sees('Har mobile ka Serial # chunein')
  // The one serial number still free, as the other two were scanned on to the bill.
  await user.scan('5CG91X8AB')
  await press('6 mahine')
  await press('Theek hai - bill banayein')
  // The bill prints the serial number as it was typed at first, not in the form used for
  // comparing.
  await user.reads('Bill ban gaya', 'Serial # 5cg-91x7 kq', '6 mahine')
  await press(/^Print/)
  await expect.poll(user.printed).toHaveLength(1)
  await user.leave(bill)
  await press('Home')
  await user.open('Mobiles (IMEI Stock)')
  await user.reads('Stock: 0 mobiles')
  await user.leave('Mobiles (Serial # Stock)')

  await user.open('Supplier se kai mobile')
  await fill({ 'Khareed (har mobile)': '50000' })
  await user.scan('5CG91X9CD')
  await user.reads('1. 5CG91X9CD', '1 mobile save • 50,000')
  await press('Wapas')
  await press('Band karein')
  // one drawer is closed on one page
  await user.open('Din Band')
  await user.heading('Day Closing')
})
