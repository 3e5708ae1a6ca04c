/*
 * Runs the quick desk's operations against a test agency and checks what they store, what they
 * post to the accounts, what they log and what they refuse. Records and log entries are read back
 * inside a transaction, so the checks see stored data and not just return values.
 */
import { expect, test } from 'vitest'
import { refusalOf } from '#core/database/refusal.ts'
import { listAgencyRecords } from '../../access/record.ts'
import { suppliers } from '../../parties/supplier.ts'
import { activities } from '../../posting/activity.ts'
import { testAgency } from '../../testAgency.ts'
import { pilgrims } from '../../travel/pilgrims/pilgrim.ts'

/**
 * The spaces around the name, the small letters in the passport number and the pax type 'Infant'
 * are there to be changed or acted on by quickPilgrim.
 */
const pilgrim = { name: ' Hamza ', passport_no: 'ab12', phone: '', gender: 'M', pax_type: 'Infant', group_id: '' }
const group = { name: 'Ramzan', leader: 'Qari Sahib', departure: '2026-03-01', cost: 0, sale: 900, advance: 200 }

test('the desk’s right alone adds records, and each save is logged twice', () => {
  const agency = testAgency()
  agency.workWith('quick:c')
  agency.do.quickPilgrim(pilgrim)
  agency.do.quickGroup(group)
  agency.do.quickExpense({ category: 'Marketing', amount: 50, description: '' })
  const [stored] = agency.tx((tx) => listAgencyRecords(tx, pilgrims))
  expect(stored).toMatchObject({ name: 'Hamza', passport_no: 'AB12', bed_required: false, status: 'Passport Received' })
  // The group's advance of 200 less the expense of 50 leaves 150 on 1001, and the three balances
  // add up to zero.
  expect(agency.balances()).toEqual({ 1001: 150, 4002: -200, 5001: 50 })
  const actions = agency.tx((tx) => listAgencyRecords(tx, activities)).map(({ action }) => action)
  expect(actions).toEqual(expect.arrayContaining(['mutamer_add', 'quick_pilgrim', 'group_add', 'quick_group']))
})

test.each([
  ['Hotel', 'Hotel'],
  ['FAM/Visa', 'FAM Supplier'],
  ['Other', 'Other'],
])('a quick supplier of %s stands under %s', (service_type, sup_type) => {
  const agency = testAgency()
  agency.do.quickSupplier({ name: 'Dar', contact: '', service_type })
  expect(agency.tx((tx) => listAgencyRecords(tx, suppliers))).toMatchObject([{ service_type, sup_type }])
})

test('what is refused stores nothing, not even its entry in the log', () => {
  const agency = testAgency()
  expect(refusalOf(agency.do.quickPilgrim({ ...pilgrim, passport_no: ' ' }))).toContain(
    'Name aur Passport No zaroori hain',
  )
  expect(refusalOf(agency.do.quickGroup({ ...group, sale: undefined }))).toContain('sale price zaroori')
  expect(
    refusalOf(agency.do.quickCurrencyDeal({ type: 'Sale', currency: 'SAR', amount: 5, rate: 75, customer_name: '' })),
  ).toContain('Vault')
  expect(refusalOf(agency.do.quickClient({ name: ' ', contact: '' }))).toContain('Name zaroori hai')
  // The right to create suppliers is not enough here: quickSupplier asks for 'quick:c' first, and
  // this user merely has 'quick:v'.
  agency.workWith('quick:v', 'suppliers:c')
  expect(refusalOf(agency.do.quickSupplier({ name: 'Shirka', contact: '', service_type: 'Hotel' }))).toContain('ijazat')
  expect(agency.tx((tx) => listAgencyRecords(tx, activities))).toEqual([])
})
