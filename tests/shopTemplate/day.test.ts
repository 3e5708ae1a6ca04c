import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { signUp } from '../openProgram.ts'
import { seriousFaults } from '../seriousFaults.ts'
import { testProgram } from '../testProgram.ts'
import { shopPage } from './shopPage.ts'

// The same day in both kinds. 100 of the goods are bought at 1,150 with 5,000 of charges, so each has cost 1,200, and
// 20,000 is paid. 30 go to the shop floor. Rafiq, who has owed 10,000 for 70 days, takes 20 at his rate of 1,400 with
// 500 of freight, pays 8,000 of it, brings 2 back and pays 1,500 more. One bolt is sold for 200; another bill is cancelled.

const autoParts = {
  name: 'Auto Parts',
  backup: ['Tallivo Auto Parts', 'ap_cfg'],
  goods: { name: 'Shock', cat: 'suspension', base: 'pc' },
  regular: 'mechanic',
  charges: ['Bilty / cargo kiraya', 'Custom / loading'],
  picker: 'Part no. / naam dhoondein',
  search: 'Part no., OEM, naam ya gari',
  entries: { items: 'Parts / Stock', khata: 'Mechanic / Khata' },
  reports: { categories: 'Category / brand-wise sale', aging: 'Customer khata (aging)' },
  /** fills the form that follows the bill */
  async dispatch(page: Page) {
    const { field } = shopPage(page)
    await field('Bilty number').fill('7741')
    await field('Carton').fill('2.6')
  },
}

const hardware: typeof autoParts = {
  name: 'Hardware & Paint',
  backup: ['Tallivo Hardware Store', 'hw_cfg'],
  goods: { name: 'Cement', cat: 'cement', base: 'bori' },
  regular: 'thekedar',
  charges: ['Kiraya (truck)', 'Mazdoori'],
  picker: 'Item dhoondein',
  search: 'Item, size ya barcode',
  entries: { items: 'Stock / Items', khata: 'Thekedar / Udhaar' },
  reports: { categories: 'Category-wise sale', aging: 'Thekedar khata' },
  dispatch: (page) =>
    shopPage(page)
      .field(/^Driver$/)
      .fill('Akbar'),
}

type Kind = typeof autoParts

async function openShop(kind: Kind) {
  const program = testProgram(onTestFinished)
  await signUp(await program.start(), kind.name, 'Pehle apne')
  const [app, collection] = kind.backup
  await shopPage(program.page).restoreMasters(app, collection, {
    item_goods: { ...kind.goods, [kind.regular]: 1_400, cost: 1_000, retail: 1_500, min: 90 },
    item_bolt: { name: 'Bolt', cat: 'other', base: 'pc', cost: 100, retail: 200, openD: 50 },
    cust_rafiq: {
      name: 'Rafiq',
      kind: kind.regular,
      address: 'Gali 4, Peshawar',
      opening: 10_000,
      createdAt: Date.now() - 70 * dayLength,
    },
    sup_madni: { name: 'Madni' },
  })
  return { page: program.page, printed: program.printed, restart: program.start }
}

async function buyAndShift(page: Page, kind: Kind): Promise<void> {
  const { button, field, goTo, shown, text, typeInto } = shopPage(page)
  await goTo('Purchase')
  await button('Naya purchase').click()
  await field(/^Supplier$/).selectOption({ label: 'Madni' })
  await button(/^(Part|Item) add karein/).click()
  await typeInto(kind.picker, kind.goods.name)
  await typeInto('Miqdar', '100', '1150', '')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await field(kind.charges[0]).fill('4000')
  await field(kind.charges[1]).fill('1000')
  await field('Diya').fill('20000')
  await button(/^Save \(stock/).click()
  await shown().toContain('1 supplier bills')

  await goTo(kind.entries.items)
  await text(new RegExp(`^${kind.goods.name}$`)).click()
  await button('Godam shift').click()
  await typeInto('Miqdar', '30', '', '')
  await shown().toMatch(/Godam 70 \w+ Dukaan 30 /)
}

async function quoteAndBill(page: Page, kind: Kind): Promise<void> {
  const { button, field, goTo, saveDialog, shown, text, typeInto } = shopPage(page)
  await button(/^Menu$/).click()
  await page.getByRole('main').getByText('Quotations', { exact: true }).click()
  await button('Nayi quotation').click()
  await typeInto(kind.search, kind.goods.name)
  await text(/^Subtotal \(1/).waitFor()
  await button(new RegExp(`^${kind.goods.name}: 1$`)).click()
  await typeInto('Miqdar', '20')
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
  await page.keyboard.press('F3')
  await typeInto('Customer ka naam ya phone', 'raf')
  await shown().toContain('28,000')
  await button('Quotation save').click()
  await button('Bill banayein').click()

  await field('Abhi diye').fill('8000')
  await page.keyboard.press('Alt+K')
  await field(/^Kiraya/).fill('500')
  await text(/bhi banayein$/).click()
  await saveDialog()
  await button(/^Save$/).click()
  await field(/^Maal \(/).waitFor()
  expect(await field(/^Maal \(/).inputValue()).toBe(`20 ${kind.goods.base} ${kind.goods.name}`)
  await kind.dispatch(page)
  await saveDialog()

  await goTo('Sales / Bills')
  await text(/^0001$/).click()
  await button('Maal wapas').click()
  await page.getByRole('textbox', { name: kind.goods.name }).fill('2')
  await field('Wapas kaise').selectOption({ label: 'Khate mein kam karein' })
  await button('Wapsi save karein').click()
  await button('Wapsi save karein').waitFor({ state: 'hidden' })

  await goTo(kind.entries.khata)
  await text(/^Rafiq$/).click()
  await button(/^Wasooli$/).click()
  await field(/^Raqam/).fill('1500')
  await page.keyboard.press('Control+s')
  await button(/^Nahi$/).click()
}

async function sellAndCancel(page: Page, kind: Kind): Promise<void> {
  const { button, field, goTo, shown, text, typeInto } = shopPage(page)
  await goTo('Nayi Sale')
  for (const number of ['0002', '0003']) {
    await field(kind.search).click()
    await typeInto(kind.search, 'bolt')
    await text(/^Subtotal \(1/).waitFor()
    await button(/^Save$/).click()
    await text(`Bill ${number} save ho gaya`).waitFor()
  }
  await goTo('Sales / Bills')
  await text(/^0003$/).click()
  await button('Bill cancel').click()
  await button(/^Haan$/).click()
  await shown().toContain('Ye bill cancel ho chuka hai')
}

async function workTheDay(page: Page, kind: Kind): Promise<void> {
  for (const work of [buyAndShift, quoteAndBill, sellAndCancel]) await work(page, kind)
}

/** Opens each report, by its title, over all time. */
async function expectReports(page: Page, reports: Record<string, RegExp>): Promise<void> {
  const { button, goTo, shown } = shopPage(page)
  await goTo('Reports')
  await button(/^Sab$/).click()
  for (const [title, figures] of Object.entries(reports)) {
    await page.getByRole('list', { name: 'Reports' }).getByText(title).first().click()
    await shown().toMatch(figures)
    await button(/^Wapas$/).click()
  }
}

/** The figures that the two kinds end on alike. The payment and the return have lowered Rafiq's oldest debt. */
const commonReports = ({ reports }: Kind) => ({
  [reports.aging]: /Rafiq \w+ 26,200 20,500 0 5,700/,
  'Supplier khata': /Madni 120,000 0 100,000/,
})

test('a day of the auto-parts store ends on the figures worked out by hand', async () => {
  const { page, restart } = await openShop(autoParts)
  await workTheDay(page, autoParts)
  const { button, goTo, shown } = shopPage(page)
  await goTo('Dealer Orders')
  await shown().toMatch(
    /1 chal rahe • Rs\. 28,500 ka maal.*SO-0001 • Rafiq Peshawar.*Bilty ho gayi.*Bilty 7741 • 3 ctn/,
  )
  expect(await seriousFaults(page)).toEqual([])
  await button('Pohanch gaya').click()
  await shown().toContain('0 chal rahe')

  await expectReports(await restart(), {
    ...commonReports(autoParts),
    'Roz ki sale': /Kul 2 25,900 8,200 17,700 0 3,700/,
    [autoParts.reports.categories]: /Suspension \/ Steering 25,200 97% 3,600 Other 200 1% 100 Bilty \/ kiraya 500 2% /,
    'Kam stock': /Shock 70 pc 12 pc 82 pc 90 pc/,
    'Stock value': /Kul 84,000 19,300 103,300 132,800/,
    'Dealer orders': /7741 3 Pohanch gaya 28,500.*Goods Transport 1 3 500/,
  })
})

test('a day of the hardware store, with its own tools, ends on the figures worked out by hand', async () => {
  const { page, printed, restart } = await openShop(hardware)
  await workTheDay(page, hardware)
  const { button, field, goTo, saveDialog, shown, text, typeInto } = shopPage(page)
  await goTo('Delivery')
  await button(/^Sab/).click()
  await button(/^Challan/).click()
  await shown().toMatch(/CH-D-001.*Driver Akbar.*Kul maal 20 bori/)
  await shown().not.toMatch(/1,400|28,[05]00/)
  await button(/^Print$/).click()
  await expect.poll(printed).toEqual(['CH-D-001'])

  await goTo('Aaj ka Rate')
  await button('Cement / Bajri').click()
  await field('Kitne Rs').click()
  await typeInto('Kitne Rs', '50')
  expect(await seriousFaults(page)).toEqual([])
  await button('Save (1 items)').click()
  await text('Retail 1500 → 1550, Thekedar 1400 → 1450').waitFor()
  await button('Haan, save').click()
  await text('Cement / Bajri +Rs 50').waitFor()
  await button('Tabdeeli wapas karein').click()
  await button('Haan, wapas').click()
  await text('wapas ho gaya').waitFor()

  // 250 sq ft of plaster take 3 bags, at the old 1,500 again; the shop has no sand.
  await button(/^Menu$/).click()
  await button('Maal Calculator').click()
  await text(/^Cement$/).click()
  await button(/^Plaster$/).click()
  await field('Raqba').fill('250')
  await button('Bill mein daalein').click()
  await shown().toMatch(/1 cheez stock mein nahi mili/)
  await button(/^Save$/).click()
  await text('Bill 0004 save ho gaya').waitFor()

  await goTo('Kharche')
  await button('Chai / khana').click()
  await field('Raqam').fill('300')
  await saveDialog()

  // 15,000 + 8,000 + 200 + 4,500 + 1,500 − 20,000 − 300
  await goTo('Day Closing')
  await field('Opening').fill('15000')
  await field('Rs 1000').fill('8')
  await field('Rs 100 ').fill('8')
  await shown().toContain('Galle mein hona chahiye Rs. 8,900')
  await button('Din band karein').dblclick()
  await shown().toContain('Din band — cash SHORT Rs. 100')

  await expectReports(await restart(), {
    ...commonReports(hardware),
    'Roz ki sale': /Kul 3 30,400 12,700 17,700 0 4,600/,
    [hardware.reports.categories]: /Cement \/ Bajri 29,700 98% 4,500 Other 200 1% 100 Delivery 500 2% /,
    'Kam stock': /Cement 70 bori 9 bori 79 bori 90 bori/,
    'Stock value': /Kul 84,000 15,700 99,700 128,300/,
    'Delivery report': /D-001 .* Rafiq Akbar Order 500/,
    'Kharche aur': /Profit \(maal par\) 4,600 Kharcha 300 Asal munafa 4,300/,
    'Day closing': /15,000 14,200 20,300 8,900 8,800 .100 SHORT/,
  })
})
