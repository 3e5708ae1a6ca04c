import { expect, it } from 'vitest'
import { parseCsvRows } from '#documents/import/parseCsvRows.ts'
import { sheetRows } from '#documents/import/sheetRows.ts'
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
  const rows = read(
    'Model,IMEI,IMEI 2,RAM/Storage,Rang,PTA,Halat,Khareed,Sale,Supplier,Aaya,Status\nNova,11,12,8/128,,PTA,Used,9000,9500,Bashir,01/05/26,Sold\nNova,11,12,8/128,,PTA,Used,8000,9900,Ali,01/06/26,Stock',
  )
  expect(rows).toMatchObject([
    { problem: 'Bik chuka hai' },
    { problem: undefined, unit: { imei2: '12', ram: '8', storage: '128', purchasePrice: 8000, salePrice: 9900 } },
  ])
})
