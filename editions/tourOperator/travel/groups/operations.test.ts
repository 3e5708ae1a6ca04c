import { expect, test } from 'vitest'
import { listAgencyRecords, requireRecord } from '../../access/record.ts'
import { pageOf, testAgency } from '../../testAgency.ts'
import { hotelVouchers } from '../hotelVouchers/hotelVoucher.ts'
import { hotelVoucherShareText } from '../hotelVouchers/printHotelVoucher.tsx'
import { groupMembers, pilgrims } from '../pilgrims/pilgrim.ts'
import { groups } from './group.ts'

test("the supplier's purchase follows the group's cost", () => {
  const agency = testAgency()
  const supplier_id = agency.addSupplier('Haram')
  const id = agency.do.saveGroup({ name: 'Rajab', sale_price: 900_000, buy_price: 760_000, supplier_id }, '', 100_000)
  for (const change of [{ leader: 'Ali' }, { buy_price: 780_000 }, { supplier_id: '' }])
    agency.do.saveGroup(change, id, 5)
  const payable = `2001|${supplier_id}`
  expect(agency.lines()).toEqual([
    ['1001', '4002', 100_000, 'Group #1 advance'],
    ['5002', payable, 760_000, 'Supplier Haram purchase: Group: Rajab'],
    [payable, '5002', 760_000, 'Reversal: group #1 cost changed'],
    ['5002', payable, 780_000, 'Supplier Haram purchase: Group: Rajab'],
    [payable, '5002', 780_000, 'Reversal: group #1 cost removed'],
  ])
  const refused = 'Amount pending (Rs. 800,000) se zyada hai.'
  expect(agency.do.receiveGroupPayment(id, { amount: 800_000.002 })).toEqual({ refused })
  expect(agency.do.saveGroup({ name: 'Shaban', sale_price: 900_000 }, '', 9_000_000)).toEqual({
    refused: 'Received amount sale se zyada hai.',
  })
})

test('a solo pilgrim pressed twice has one group and one advance, and stays when the group goes', () => {
  const agency = testAgency()
  const as = { newId: pilgrims.newId() }
  const solo = { price: 250_000, paid: 50_000, departure: '' }
  for (const _ of [1, 2]) agency.do.saveMutamer({ name: 'SARA', passport_no: 'AB1' }, as, { solo })
  const made = agency.tx((tx) => listAgencyRecords(tx, groups))
  expect(made).toMatchObject([{ name: 'SARA (SOLO)', sale_price: 250_000 }])
  expect(agency.balances()).toEqual({ 1001: 50_000, 4002: -50_000 })
  agency.do.deleteGroup(made[0].uid)
  expect(agency.tx((tx) => listAgencyRecords(tx, pilgrims))).toMatchObject([{ group_id: '' }])
})

test("a hotel voucher counts its group's pilgrims, and keeps its number and token through an edit", () => {
  const agency = testAgency()
  const group_id = agency.do.saveGroup({ name: 'Rajab' })
  expect(agency.do.quickAddMembers(group_id, 'Ali\r\n\r\n Sara \nUmar')).toBe(3)
  const [, sara] = agency.tx((tx) => groupMembers(tx, group_id))
  expect(sara).toMatchObject({ name: 'Sara', passport_no: expect.stringMatching(/^TBD-\d{12}-2$/) })
  agency.do.saveMutamer({ name: 'Zara', passport_no: 'C1', pax_type: 'Infant', bed_required: false, group_id })
  const id = agency.do.saveHotelVoucher({ family_head: 'Ali', group_id })
  const voucher = () => agency.tx((tx) => requireRecord(tx, hotelVouchers, id))
  const { verify_token } = voucher()
  agency.do.saveHotelVoucher({ family_head: 'Ali Raza', voucher_no: '' }, id)
  expect(voucher()).toMatchObject({ voucher_no: 'KVX-HV-00001', pax_breakdown: 'A:3,C:0,I:1', beds: 3, verify_token })
})

test('the paper of a family counts whom the voucher names, not the whole group', async () => {
  const agency = testAgency()
  const group_id = agency.do.saveGroup({ name: 'Rajab' })
  agency.do.quickAddMembers(group_id, 'Ali\nSara\nUmar')
  const id = agency.do.saveHotelVoucher({ family_head: 'Ali', group_id, pax_adults: 2, beds: 2 })
  const shop = await pageOf(agency)
  expect(hotelVoucherShareText(shop, shop.docs.get(hotelVouchers, id)!)).toContain('*Pax:* 2 (A:2,C:0,I:0)')
})
