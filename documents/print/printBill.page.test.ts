import '#kit/theme/theme.css'
import '#kit/theme/fonts.css'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { commands } from 'vitest/browser'
import { coreData } from '#core/data.ts'
import type { DatabaseLink } from '#core/database/DatabaseLink.ts'
import { Families } from '#core/database/documents/Families.ts'
import { buildSaleReceipt } from '#core/receipts/saleReceipt.ts'
import type { Ports } from '#core/shop/ports.ts'
import { ShopController } from '#core/shop/ShopController.ts'
import { readCodes } from '#kit/files/readCodes.ts'
import { pdfFirstPagePicture } from '../pdf/pdfFirstPagePicture.ts'
import { printBill } from './printBill.ts'
import { isPrinting } from './printing.ts'
import { printJob } from './printJob.ts'
import { inStrips } from './printPictureSlip.ts'
import { printReceiptPage } from './printReceiptPage.ts'

const tables: Record<string, unknown[]> = {
  sales: [7, 8].map((id) => {
    return { id, uid: `s${id}`, billNumber: `A1B-0000${id}`, timestamp: 0, grandTotal: 500, totalAmount: 500 }
  }),
  sale_items: [{ id: 1, saleId: 7, productName: 'Cheeni', quantity: 2, salePrice: 250, totalPrice: 500 }],
}
const filled = {
  customerName: 'Ali',
  customerPhone: '',
  paymentMethod: 'Cash',
  amountPaid: 500,
  cashReceived: 0,
  changeGiven: 0,
  balanceDue: 0,
}

/** A shop whose bills are still to be read, and what it says. */
async function openShop(preferences = {}) {
  const link: Partial<DatabaseLink> = {
    families: new Families([coreData]),
    filledFamilies: async () => [],
    readTallies: async () => '[]',
    readPreferences: async () => JSON.stringify({ printer_paper_size: '80mm', ...preferences }),
    readTable: async (name) => {
      const rows = (tables[name] ?? []).map((row): Record<string, unknown> => ({ ...filled, ...(row as object) }))
      const names = new Set(rows.flatMap((row) => Object.keys(row)))
      const columns = [...names].map((name) => [name, JSON.stringify(rows.map((row) => row[name] ?? ''))])
      return { columns: Object.fromEntries(columns), count: rows.length, last: 0 }
    },
  }
  const said: string[] = []
  const ports: Partial<Ports> = { notice: (text) => said.push(text) }
  const shop = new ShopController(link as DatabaseLink, ports as Ports)
  await shop.readPreferences()
  return { shop, said }
}

async function openShopWithBills(preferences = {}) {
  const opened = await openShop(preferences)
  await opened.shop.readLists().all
  return opened
}

const frames = () => [...document.querySelectorAll('iframe')]

/** The browser of the tests opens no dialog and tells nothing; what it would print lies in the newest frame. */
async function dialogFor(title: string) {
  await expect.poll(() => document.title).toBe(title)
  const frame = frames().at(-1)!
  return { page: frame.contentDocument!, close: () => frame.contentWindow!.dispatchEvent(new Event('afterprint')) }
}

beforeEach(() => {
  document.title = 'Shop'
})

afterEach(() => {
  for (const frame of frames()) frame.remove()
  vi.restoreAllMocks()
})

test('a bill waits for the older ones to be read and is printed as a picture on the shop’s paper', async () => {
  const { shop, said } = await openShop()
  const printed = printBill(shop, 7)
  await shop.readLists().all
  const { page, close } = await dialogFor('Bill A1B-00007')
  expect(page.querySelector('style')?.textContent).toMatch(/^@page\{margin:0\}/)
  expect(page.querySelectorAll('canvas').length).toBeGreaterThan(1)
  expect(isPrinting(shop)).toBe(true)
  close()
  await printed
  expect([isPrinting(shop), document.title, said]).toEqual([false, 'Shop', []])
  // a browser may still be drawing it
  expect(page.defaultView).not.toBeNull()
})

/** What the frame would print, as it lies on paper of this size in millimetres. */
async function onPaper(page: Document, width: number, height: number) {
  for (const canvas of page.querySelectorAll('canvas')) {
    const image = Object.assign(page.createElement('img'), { src: canvas.toDataURL() })
    canvas.replaceWith(image)
  }
  const content = page.documentElement.outerHTML.replace('canvas{', 'img{')
  const pdf = await commands.printToPdf(content, width, height)
  const dots = 300
  const picture = await createImageBitmap(
    await pdfFirstPagePicture(await (await fetch(`data:application/pdf;base64,${pdf}`)).blob(), dots),
  )
  const canvas = new OffscreenCanvas(picture.width, picture.height)
  const context = canvas.getContext('2d')!
  context.drawImage(picture, 0, 0)
  const { data } = context.getImageData(0, 0, picture.width, picture.height)
  const [columns, rows] = [new Set<number>(), new Set<number>()]
  for (let at = 0; at < data.length; at += 4) {
    if (data[at] + data[at + 1] + data[at + 2] > 500) continue
    columns.add((at / 4) % picture.width)
    rows.add(Math.floor(at / 4 / picture.width))
  }
  const ends = (found: Set<number>) => [...found].sort((a, b) => a - b)
  const inMillimetres = (pixels = 0) => (pixels * 25.4) / dots
  const [left, right] = [ends(columns)[0], ends(columns).at(-1)].map(inMillimetres)
  return {
    top: inMillimetres(ends(rows)[0]),
    left,
    right: width - right,
    codes: await readCodes(canvas.transferToImageBitmap()),
  }
}

test.each([
  ['a roll', 80, 297],
  ['a sheet', 210, 297],
])('on %s the slip stands at the top, in its full width, with codes that can be read', async (_, width, height) => {
  const { shop } = await openShopWithBills()
  const printed = printBill(shop, 7)
  const { page, close } = await dialogFor('Bill A1B-00007')
  const { top, left, right, codes } = await onPaper(page, width, height)
  expect(top).toBeLessThan(12)
  // 72 mm are printed on, less the slip's own margins
  for (const side of [left, right]) expect(side).toBeCloseTo((width - 66.5) / 2, 0)
  expect(codes).toEqual(expect.arrayContaining(['A1B-00007', expect.stringContaining('TALLIVO|BILL|A1B-00007|500')]))
  close()
  await printed
})

test('an A4 bill fills its sheet, a roll gets the slip instead, and the codes of both can be read', async () => {
  const { shop } = await openShopWithBills()
  const printed = printReceiptPage(shop, buildSaleReceipt(shop, shop.sales.get(7)!), 'Bill')
  const { page, close } = await dialogFor('Bill')
  const { top, left, right, codes } = await onPaper(page, 210, 297)
  for (const edge of [top, left, right]) expect(edge).toBeLessThan(1)
  expect(codes).toContain('A1B-00007')
  const onRoll = await onPaper(page, 80, 297)
  expect(onRoll.top).toBeLessThan(12)
  expect(onRoll.left).toBeCloseTo((80 - 66.5) / 2, 0)
  expect(onRoll.codes).toContain('A1B-00007')
  close()
  await printed
})

test('only one dialog at a time; where its end is not told, the next press of the user frees the printer', async () => {
  const { shop } = await openShopWithBills()
  const first = printBill(shop, 7)
  await dialogFor('Bill A1B-00007')
  await printBill(shop, 7)
  expect(frames()).toHaveLength(1)
  const job = printJob(shop, { title: 'Kitchen', text: 'Roti x 4', paper: '58mm' })
  window.dispatchEvent(new PointerEvent('pointerdown'))
  await first
  const { page, close } = await dialogFor('Kitchen')
  expect(page.body.textContent).toBe('Roti x 4')
  close()
  await job
})

test('the papers of a rush do not all stay in the memory', async () => {
  const { shop } = await openShop()
  for (let ticket = 1; ticket <= 12; ticket++) {
    const printed = printJob(shop, { title: `Ticket ${ticket}`, text: 'Roti x 4', paper: '58mm' })
    const { close } = await dialogFor(`Ticket ${ticket}`)
    close()
    await printed
  }
  expect(frames().length).toBeLessThan(12)
})

test('the bills of two customers that wait for the older ones are both printed', async () => {
  const { shop } = await openShop()
  const printed = Promise.all([printBill(shop, 7), printBill(shop, 8)])
  await shop.readLists().all
  for (const title of ['Bill A1B-00007', 'Bill A1B-00008']) (await dialogFor(title)).close()
  await printed
})

test('a picture that cannot be drawn gives way to text, a failure is told, and the next print works', async () => {
  const { shop, said } = await openShopWithBills()
  const drawing = vi.spyOn(HTMLCanvasElement.prototype, 'toBlob').mockImplementation((take) => take(null))
  vi.spyOn(console, 'error').mockReturnValue()
  const asText = printBill(shop, 7)
  const text = await dialogFor('Bill A1B-00007')
  expect(text.page.body.textContent).toContain('Cheeni')
  text.close()
  await asText
  drawing.mockRestore()

  vi.spyOn(window, 'createImageBitmap').mockRejectedValueOnce(new Error('memory'))
  await printBill(shop, 7)
  expect(said).toEqual(['Print fail: memory'])

  const again = printBill(shop, 7)
  const { close } = await dialogFor('Bill A1B-00007')
  close()
  await again
})

test('the mobile shop’s own copy follows the customer’s in one job', async () => {
  const { shop } = await openShopWithBills({ bt_design_receipt: false })
  const printed = printBill(shop, 7, () => ({ title: 'DUKAAN RECORD', lines: ['Dastakhat'], pairs: [['IMEI', '35']] }))
  const { page, close } = await dialogFor('Bill A1B-00007')
  const [customer, own] = [...page.querySelectorAll('pre')].map((slip) => slip.textContent)
  expect(customer).toMatch(/^\*\*\* CUSTOMER COPY \*\*\*\n=+\n/)
  expect(customer).not.toContain('IMEI')
  expect(own).toMatch(/^\*\*\* SHOP COPY \*\*\*\n.*\nDUKAAN RECORD\nIMEI: 35\nDastakhat$/s)
  close()
  await printed
})

test('a bill that is gone is said', async () => {
  const { shop, said } = await openShopWithBills()
  await printBill(shop, 9)
  expect(said).toEqual(['Bill not found'])
})

test('a slip is cut between two articles, not between a name and its price', async () => {
  const picture = new OffscreenCanvas(50, 200)
  const context = picture.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, 50, 200)
  context.fillStyle = '#000'
  for (const line of [10, 60, 120]) context.fillRect(0, line, 50, 40)
  const keeps = [{ top: 5, bottom: 110 }]
  const slip = await inStrips({ png: await picture.convertToBlob(), width: 50, height: 200, keeps })
  expect(slip.querySelector('canvas')!.height).toBe(110)
})
