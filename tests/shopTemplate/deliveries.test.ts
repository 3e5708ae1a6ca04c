import { expect, test } from 'vitest'
import { accepted } from '#core/database/refusal.ts'
import { autoPartsData } from '#editions/autoparts/data.ts'
import { autoParts } from '#editions/autoparts/kind.ts'
import { dealerOrderWhatsAppText, dealerPackingSlip } from '#editions/autoparts/orders/orderPapers.ts'
import { hardwareData } from '#editions/hardware/data.ts'
import { challanPaper, deliveryWhatsAppText } from '#editions/hardware/deliveries/deliveryPapers.ts'
import { hardware } from '#editions/hardware/kind.ts'
import { dayLength } from '#editions/shared/ledger/ledger.ts'
import { deliverySaver } from '#editions/shopTemplate/deliveries/deliveryParts.tsx'
import { testBooks } from '#editions/shopTemplate/testBooks.ts'
import { fillSmallShop } from '#editions/shopTemplate/testSmallShop.ts'

test('only what arrived more than 30 days ago is cleared', async () => {
  const { books, source } = await testBooks(hardware, hardwareData)
  const cases = { del_old: [31, 3], del_recent: [29, 3], del_running: [90, 2] }
  for (const [uid, [days, step]] of Object.entries(cases))
    accepted(await books.db.addDelivery(uid, { date: source.time - days * dayLength, step }))
  accepted(await books.db.clearDeliveries(Object.keys(cases)))
  expect(books.deliveries.rows.map(({ uid }) => uid)).toEqual(['del_recent', 'del_running'])
})

test('a form that was open meanwhile does not write an old driver back', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  const save = deliverySaver(books, accepted(await books.db.addDelivery('del_1', { driver: 'Akbar' })))
  accepted(await books.db.changeDelivery('del_1', { driver: 'Bashir' }))
  await save({ driver: 'Akbar', charge: 300 })
  expect(books.deliveries.rows).toMatchObject([{ driver: 'Bashir', charge: 300 }])
})

test('a challan counts the goods and tells no price in any form', async () => {
  const { books } = await testBooks(hardware, hardwareData)
  await fillSmallShop(books, 'thekedar')
  const { receipt, slip, text } = challanPaper(books, { bill: books.bills.get('bill_1') })
  expect(text).toContain('1. Oil Filter — *5 pc*')
  expect([JSON.stringify({ ...receipt, date: 0, qrData: '' }), slip?.('58mm'), text].join()).not.toMatch(/600|3,?000/)

  const delivery = accepted(await books.db.addDelivery('del_1', { items: '1,500 eent • 6 pipe, ret\n' }))
  expect(challanPaper(books, { delivery }).slip?.('80mm')).toMatch(
    /1\. 1,500 eent\n2\. 6 pipe\n3\. ret\n-+\nKUL ITEMS +3\n/,
  )
  expect(deliveryWhatsAppText(books, delivery)).not.toContain('Map: ')
  expect(deliveryWhatsAppText(books, { ...delivery, address: 'Gali 4 & 5' })).toMatch(/query=Gali%204%20%26%205$/)
})

test('a dealer order’s papers take the invoice’s lines, or else its own text', async () => {
  const { books } = await testBooks(autoParts, autoPartsData)
  await fillSmallShop(books, 'dealer')
  accepted(await books.db.changeItem('item_filter', { rack: 'A-1' }))
  accepted(
    await books.db.addDelivery('del_1', {
      bill: 'bill_1',
      cust: 'cust_akram',
      site: 'Peshawar',
      vehicle: '77',
      step: 1,
    }),
  )
  accepted(await books.db.addDelivery('del_2', { items: '5 filter •, 9 plug' }))
  const [loose, billed] = books.deliveries.rows
  expect(dealerPackingSlip(books, billed).sections[0].rows).toEqual([[1, 'Oil Filter', '', 'A-1', '5 pc', '']])
  expect(dealerPackingSlip(books, loose).sections[0].rows.map(([, name]) => name)).toEqual(['5 filter', '9 plug'])
  expect(dealerOrderWhatsAppText(books, billed)).toContain(
    'Order SO-0001\nDealer: Akram Workshop, Peshawar\nInvoice: 0001 • Rs 3,000\n*Bilty no: 77*\nStatus: Bilty ho gayi\n\nShukriya!',
  )
})
