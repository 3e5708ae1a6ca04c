/*
 * Takes a new shop through its first day on the program's own page: old debts, a phone in stock, a
 * part-paid purchase, a credit sale, a return and the closing of the day. Each step builds on what
 * earlier ones saved, and the last pages check the sums. The home has to show before each `open`,
 * which waits for it.
 */
import { test } from 'vitest'
import { firstButton } from '../onScreen.ts'
import { signUp, type } from '../openProgram.ts'
import { phoneShop } from './phoneShop.ts'

const imei = '356789012345672'

test('the first hour of a phone shop, by keyboard, ends on the figures of a paper account', async () => {
  const user = phoneShop()
  user.addOn('general')
  await user.start()
  // `page` is a getter, so this copies its value of the moment; before `start` that would be
  // undefined.
  const { page, press, fill, sees } = user
  const save = () => page.keyboard.press('Control+s')
  const shut = () => page.getByRole('dialog').waitFor({ state: 'detached' })
  await signUp(page, 'Mobile Shop')

  // Old debts both ways.
  await user.open('Customers Ledger')
  await press('Add Customer')
  await fill({ Name: 'Ali Raza', Phone: '0300-1112223', 'Opening balance (udhaar)': '5000' })
  await save()
  await shut()
  await press('Home')
  await user.open('Suppliers Ledger')
  await press('Add Supplier')
  await fill({ Name: 'Bashir', 'Balance to give': '20000' })
  await save()
  await shut()
  await press('Home')

  // A phone that is there already.
  await press('Purchase')
  await user.heading('Mobile add (IMEI)')
  await user.scan(imei)
  await fill({ Model: 'Nova 5', 'Khareed qeemat': '30000', 'Sale qeemat': '35000' })
  // Neither cash nor Bashir's account moves for these 30,000, as the 5,000 of cash and the 22,000
  // at the end show.
  await press('Pehle se hai')
  await save()
  await page.getByText('Aaj ki Sale').waitFor()

  // Ten chargers, which the shop did not have before, for 3,000; 1,000 are paid.
  await user.open('Add Purchasing')
  // The label holds the balance, so this needs the saved opening 20,000. The bill adds 10 × 300 −
  // 1,000 = 2,000, hence 22,000 in the ledger.
  await page.getByRole('combobox', { name: 'Supplier' }).selectOption({ label: 'Bashir (baqi 20,000)' })
  await press('Item add karein')
  await page.getByLabel('Naam ya barcode').and(page.locator(':focus')).waitFor()
  await type(page, 'Charger')
  await page.getByLabel('Product Name').and(page.locator(':focus')).waitFor()
  await fill({ 'Purchase Rate': '300', 'Selling Rate': '500' })
  await save()
  await page.getByLabel('Qty (Pcs)').and(page.locator(':focus')).waitFor()
  await type(page, '10')
  await fill({ 'Abhi kitne diye': '1000' })
  await user.hasNoSeriousFault()
  await save()
  await page.getByText('Aaj ki Sale').waitFor()

  // The phone and a charger go on udhaar, and the charger comes back.
  await user.open('Mobile Sale')
  await user.heading('Mobile Sale')
  await user.scan(imei)
  await page.getByLabel('Qeemat', { exact: true }).and(page.locator(':focus')).waitFor()
  await press('Accessory chunein')
  await page.getByRole('dialog').waitFor()
  await type(page, 'charger')
  await fill({ 'Mobile no.': '03001112223' })
  await press('Udhaar')
  await fill({ 'Abhi kitne mile': '6000' })
  await save()
  // 35,000 + 500 − 6,000 paid. The old 5,000 is not in this figure; the ledger adds it: 5,000 +
  // 29,500 − 500 returned = 34,000.
  await user.reads('Ali Raza ke khate mein: 29,500')
  await press('Home')
  await user.open('Return / Exchange')
  // he has brought the phone along, and not the bill
  await user.heading('Exchange / Return')
  await user.scan(imei)
  await firstButton(page, 'Wapas: Charger: +').press('Enter')
  await save()
  await user.reads('Customer ke khate mein: 29,000')
  await press('Home')

  await user.open('Din Band')
  // 2,000 + 6,000 − 1,000 = 7,000, the same as the counted cash. The charger's margin of 200 has
  // gone with its return.
  await fill({ 'Subah galle mein (kal ka bacha)': '2000', 'Galle mein gin kar kitne hain': '7000' })
  // 6,000 came in and 1,000 went out; the phone earned 5,000
  await user.reads('Aaj ka cash (safi) 5,000', 'Galle mein hona chahiye 7,000', 'Munafa 5,000')
  await sees('Hisaab poora hai')
  await press('Din band karein')
  await sees('Aaj ka din band ho chuka')
  await press('Home')
  const pages: [row: string, ...texts: string[]][] = [
    ['Customers Ledger', 'TOTAL TO RECEIVE (UDHAAR) 34,000', '1 customer'],
    ['Suppliers Ledger', 'Bashir', '22,000'],
    ['Mobiles (IMEI Stock)', 'Stock: 0 mobiles'],
  ]
  for (const [row, ...texts] of pages) {
    await user.open(row)
    await user.reads(...texts)
    await press('Home')
  }
  await press('Accessories')
  await user.reads('Charger', '10 Pcs')
})
