import { expect, it } from 'vitest'
import { imeiUnits } from '#core/serials/imeiRecord.ts'
import { parseCsvRows } from '#documents/import/parseCsvRows.ts'
import { sheetRows } from '#documents/import/sheetRows.ts'
import { reportCsv } from '#documents/reports/reportFormats.ts'
import { unitsReport } from '../papers/exports.ts'
import { mobilesSheet, readMobileRows } from './mobilesImport.ts'

const read = (file: string, serials = false) =>
  readMobileRows(sheetRows(parseCsvRows(file), mobilesSheet)!, serials, ({ imei }) =>
    imei === '99' ? 'Block list mein hai' : '',
  )

it('reads the cells and gives each row its first problem', () => {
  const rows = read(
    'MOBILE,imei1,IMEI 2,PTA,Halat,Cost\nNova,35-11,22,NON pta,box pack,"1,500"\n,33\nNova,33\nNova,22\nNova,99\nNova,44,,,neu,sasta',
  )
  expect(rows[0].unit).toMatchObject({
    imei: '3511',
    pta: 'Non-PTA',
    condition: 'Box Pack',
    purchasePrice: 1500,
    paidCash: 0,
  })
  expect(rows.map(({ problem }) => problem)).toEqual([
    undefined,
    'Model nahi',
    'File mein do baar',
    'File mein do baar',
    'Block list mein hai',
    undefined,
  ])
  expect(rows[5]).toMatchObject({
    unit: { pta: 'PTA', condition: 'New', purchasePrice: 0 },
    warning: expect.any(String),
  })
})

it('keeps the letters of serial numbers', () => {
  expect(read('model,imei\nLaptop,5cg-91\nLaptop,5CG91', true)).toMatchObject([
    { unit: { imei: '5cg-91' } },
    { problem: 'File mein do baar' },
  ])
})

it("reads the program's own list again, without what is sold", () => {
  const phone = {
    ...{ model: 'Nova', imei: '356789012345678', imei2: '012345678901234', ram: '4', storage: '64', supplier: 'Ali' },
    ...{ color: 'Black', pta: 'Non-PTA', condition: 'Used', purchasePrice: 8000, salePrice: 9900 },
  }
  const units = [{ status: 'sold', soldPrice: 9500 }, { status: 'stock' }].map((how) =>
    imeiUnits.make({ ...phone, ...how, addedAt: Date.now() }),
  )
  const file = reportCsv(unitsReport('Mobiles', units, 'IMEI'))
  expect(file).toContain('\n"Nova","=""356789012345678""","=""012345678901234""","=""4/64""","Black",')
  expect(read(file)).toMatchObject([
    { problem: 'Bik chuka hai' },
    { problem: undefined, warning: undefined, unit: phone },
  ])
})
