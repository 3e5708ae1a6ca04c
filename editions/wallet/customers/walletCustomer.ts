import { phoneKey } from '../../../core/formats/texts.ts'
import type { WalletTx } from '../../shared/wallet/walletTx.ts'

/** A customer as met in the transactions: wallet agents keep no list of them. */
export interface WalletCustomer {
  key: string
  name: string
  phone: string
  cnic: string
  udhaarGiven: number
  wasooli: number
  /** transactions other than paying back */
  count: number
  amount: number
  /** the time of the group's first row */
  at: number
  rows: readonly WalletTx[]
}

export const remainingUdhaar = (customer: Pick<WalletCustomer, 'udhaarGiven' | 'wasooli'>): number =>
  Math.max(customer.udhaarGiven - customer.wasooli, 0)

function groupWalletCustomer(key: string, rows: readonly WalletTx[]): WalletCustomer {
  const first = (field: 'customerName' | 'phone' | 'cnic') => rows.find((row) => row[field])?.[field] ?? ''
  const money = rows.filter((row) => row.type !== 'wasooli')
  const sum = (list: readonly WalletTx[], field: 'amount' | 'udhaar') =>
    list.reduce((total, row) => total + row[field], 0)
  return {
    key,
    name: first('customerName'),
    phone: first('phone'),
    cnic: first('cnic'),
    udhaarGiven: sum(money, 'udhaar'),
    wasooli: sum(
      rows.filter((row) => row.type === 'wasooli'),
      'amount',
    ),
    count: money.length,
    amount: sum(money, 'amount'),
    at: rows[0]?.createdAt ?? 0,
    rows,
  }
}

const nameKey = (name: string) => name.trim().toLowerCase()

/** By phone number; rows with only a name join the customer of that name when there is but one. */
export function groupWalletTxs(txs: readonly WalletTx[]): WalletCustomer[] {
  const phonesOfName = new Map<string, Set<string>>()
  for (const tx of txs) {
    const [phone, name] = [phoneKey(tx.phone), nameKey(tx.customerName)]
    if (phone && name) phonesOfName.set(name, (phonesOfName.get(name) ?? new Set()).add(phone))
  }
  const groups = Map.groupBy(txs, (tx) => {
    const phones = [...(phonesOfName.get(nameKey(tx.customerName)) ?? [])]
    return phoneKey(tx.phone) || (phones.length === 1 ? phones[0] : nameKey(tx.customerName))
  })
  groups.delete('')
  return [...groups].map(([key, rows]) => groupWalletCustomer(key, rows))
}

export const customerByPhoneOrName = (
  customers: readonly WalletCustomer[],
  phone: string,
  name: string,
): WalletCustomer | undefined =>
  (phoneKey(phone) && customers.find((customer) => customer.key === phoneKey(phone))) ||
  (nameKey(name) && customers.find((customer) => nameKey(customer.name) === nameKey(name))) ||
  undefined

export const udhaarReceivable = (customers: readonly WalletCustomer[]): number =>
  customers.reduce((sum, customer) => sum + remainingUdhaar(customer), 0)
