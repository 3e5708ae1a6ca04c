/*
 * Creates the sample agency's trading partners, its opening capital and its office work.
 * `addPartners` runs before the rest and returns the ids under fixed roles such as `agent` or
 * `airline`, by which the other demo steps refer to them. The expenses and currency deals are
 * tables of day offsets and amounts, turned into dated entries by `addOfficeWork`.
 */
import type { Tx } from '#core/database/Tx.ts'
import { saveForexDeal } from '../accounts/currency/operations.ts'
import { saveExpense } from '../accounts/expenses/operations.ts'
import { partyOperations } from '../khata/operations.ts'
import { receivePartyPayment } from '../khata/receiptOperations.ts'
import { paySupplier, supplierOperations } from '../khata/suppliers/operations.ts'
import { voucherOperations } from '../khata/vouchers/operations.ts'
import { serviceTypes } from '../parties/supplier.ts'
import { accounts } from '../posting/accounts.ts'
import type { Demo, Partners } from './demo.ts'

// The sample phone numbers belong to no network, so a trial WhatsApp message reaches nobody.

export function addPartners(tx: Tx): Partners {
  // Without an opening amount a client starts at 0. The agent starts with 85,000 on the debit
  // side, that is, owing the agency.
  const party = (name: string, party_type: 'Agent' | 'Customer', city: string, contact: string, opening = 0) =>
    partyOperations.writes.saveClient(tx, { name, party_type, city, contact, opening, opening_side: 'Dr', terms: 15 })
  const supplier = (name: string, sup_type: string, city: string, opening_payable = 0) =>
    supplierOperations.writes.saveSupplier(tx, {
      name,
      sup_type,
      service_type: serviceTypes[sup_type],
      city,
      opening_payable,
    })
  return {
    party: {
      agent: party('Safar-e-Taiba Agency', 'Agent', 'Rawalpindi', '0399-0000101', 85_000),
      farAgent: party('Khyber Zaireen Services', 'Agent', 'Peshawar', '0399-0000102'),
      family: party('Haji Abdul Rehman', 'Customer', 'Islamabad', '0399-0000103'),
      firm: party('Margalla Surgical Works', 'Customer', 'Sialkot', '0399-0000104'),
    },
    supplier: {
      airline: supplier('Parwaz Ticketing House', 'Airline', 'Karachi', 120_000),
      hotels: supplier('Diyar Al Sakina Hotels', 'Hotel', 'Makkah'),
      visas: supplier('Rahhal Visa & Transport', 'Visa Provider', 'Jeddah'),
      goods: supplier('Bab-e-Haram Ihram Store', 'Other', 'Lahore'),
    },
  }
}

/**
 * The journal must balance: 600,000 in cash and 2,400,000 in the bank are debited against
 * 3,000,000 of capital. Day -75 lies before every other dated sample entry, so the money is there
 * before it is spent.
 */
export function openBooks({ tx, day }: Demo): void {
  const row = (acc: string, dr: number, cr: number) => ({ acc, dr, cr, desc: 'Opening capital' })
  const rows = [row(accounts.cash, 600_000, 0), row(accounts.bank, 2_400_000, 0), row(accounts.capital, 0, 3_000_000)]
  voucherOperations.writes.saveJournal(tx, { type: 'JV', date: day(-75), narration: 'Opening capital', rows })
}

const expenses = [
  [-40, 'Office Rent', 'Daftar ka kiraya', 55_000],
  [-33, 'Marketing', 'Umrah season ke banners', 14_500],
  [-10, 'Office Rent', 'Daftar ka kiraya', 55_000],
  [-8, 'Staff Salaries', 'Staff ki tankhwah', 90_000],
  [-3, 'Utilities (Bijli / Gas / Pani)', 'Bijli ka bill', 18_400],
  [0, 'Tea & Refreshment', 'Mehmanon ki chai', 1_250],
] as const

/**
 * The riyals are bought before they are sold, and the sales stay within the purchase: 1,500 and
 * 800 out of 4,000 leave 1,700 in hand.
 */
const currencyDeals = [
  [-20, 'Buy', 'SAR', 4_000, 74.6, 'Saddar Money Desk'],
  [-12, 'Buy', 'USD', 500, 280.5, 'Saddar Money Desk'],
  [-4, 'Sale', 'SAR', 1_500, 75.8, 'Haji Abdul Rehman'],
  [0, 'Sale', 'SAR', 800, 75.9, 'Qari Saeed Ahmed'],
] as const

/**
 * The two supplier payments take 2,700,000 from the bank, more than its opening 2,400,000. The
 * client's 150,000 does not close that gap, so the bank stays above zero only with the receipts
 * from groups and documents. Check the sum again when changing an amount here or there.
 */
export function addOfficeWork({ tx, day, party, supplier }: Demo): void {
  for (const [offset, category, title, amount] of expenses)
    saveExpense(tx, { category, title, description: title, amount, expense_date: day(offset), payment_mode: 'Cash' })
  for (const [offset, type, currency, amount, rate, customer_name] of currencyDeals)
    saveForexDeal(tx, { type, currency, amount, rate, customer_name, date: day(offset), pay_mode: 'Cash' })
  receivePartyPayment(tx, party.agent, { amount: 150_000, mode: 'Bank Transfer', notes: 'Purana hisaab' })
  paySupplier(tx, supplier.airline, { amount: 700_000, mode: 'Bank Transfer', date: day(-6) })
  paySupplier(tx, supplier.hotels, { amount: 2_000_000, mode: 'Bank Transfer', date: day(-2) })
}
