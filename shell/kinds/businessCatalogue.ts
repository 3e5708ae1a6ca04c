/*
 * Holds the emoji and the short texts that present each kind of business, and hands them out
 * through three small lookups. The table stays private to the module, so callers depend on the
 * lookups and not on its shape. Its `Record` type asks for an entry for each `BusinessType`, which
 * is why the lookups have no fallback.
 */
import type { BusinessType } from '../../core/kinds.ts'

interface Presentation {
  emoji: string
  /** sample trades */
  tagline: string
  /**
   * A tuple of exactly three, so an entry with two or four lines does not pass the type check.
   */
  lines: readonly [string, string, string]
}

/**
 * A kind added to `BusinessType` fails the type check here until it has an entry, and so does an
 * entry whose kind was removed. The texts are fixed strings that do not go through `say`, so they
 * read the same in either language.
 */
const catalogue: Record<BusinessType, Presentation> = {
  general: {
    emoji: '🛒',
    tagline: 'Kiryana • Super Store • Bakery',
    lines: ['Barcode counter', 'Udhaar khata', 'Day closing'],
  },
  mobile: {
    emoji: '📱',
    tagline: 'Mobiles • Accessories • Repairing',
    lines: ['IMEI stock', 'Repair jobs', 'Qist aur warranty'],
  },
  garments: {
    emoji: '👕',
    tagline: 'Kapre • Shoes • Boutique',
    lines: ['Size aur color stock', 'Exchange bill', 'Price tags'],
  },
  easypaisa: {
    emoji: '💸',
    tagline: 'Sirf mobile account & bank payments',
    lines: ['Har account ka balance', 'Charges khud', 'Daily closing'],
  },
  dinaro: {
    emoji: '🍔',
    tagline: 'Restaurant • Cafe • Fast Food',
    lines: ['Tables aur QR order', 'Kitchen screen', 'Rider delivery'],
  },
  airvane: {
    emoji: '✈️',
    tagline: 'Travel Agency • Air Tickets',
    lines: ['Ticket aur refund', 'Party ledger', 'Voucher PDF'],
  },
  inkvora: {
    emoji: '🖨️',
    tagline: 'Printing Press • Flex • Panaflex',
    lines: ['Sq ft ka rate', 'Design proof', 'Job board'],
  },
  medical: {
    emoji: '💊',
    tagline: 'Pharmacy • Medical Store • Clinic',
    lines: ['Batch aur expiry', 'Formula search', 'Mahana dawai'],
  },
  hardware: {
    emoji: '🛠️',
    tagline: 'Hardware • Paint • Sanitary • Cement',
    lines: ['Bori / kg / ft / gallon', 'Thekedar khata', 'Paint shade'],
  },
  autoparts: {
    emoji: '🚗',
    tagline: 'Spare parts • Dealer • Retailer',
    lines: ['Gari se part', 'Dealer orders', 'Bilty aur claim'],
  },
  caravo: {
    emoji: '🕋',
    tagline: 'Umrah • Hajj • Tickets • Accounts',
    lines: ['Umrah packages', 'Hotel vouchers', 'Poore accounts'],
  },
  computer: {
    emoji: '💻',
    tagline: 'Laptop • PC • Parts • Repairing',
    lines: ['Barcode counter', 'Parts ka stock', 'Udhaar khata'],
  },
  voltaq: {
    emoji: '🔌',
    tagline: 'Electric • Sanitary • Pipe • Fittings',
    lines: ['Ft aur meter mein bikri', 'Mistri khata', 'Supplier khata'],
  },
  distributor: {
    emoji: '🚚',
    tagline: 'Wholesale • Order Booker • Van Delivery',
    lines: ['Wholesale rate', 'Udhaar aur wasooli', 'Supplier khata'],
  },
}

/**
 * The argument must already be a known kind: for any other string the entry is undefined and
 * reading from it throws. `businessEmoji('mobile')` gives 📱.
 */
export const businessEmoji = (kind: BusinessType): string => catalogue[kind].emoji
export const businessCardTagline = (kind: BusinessType): string => catalogue[kind].tagline
/**
 * Returns the table's own array under a wider type, so callers should not count on three lines.
 * For 'garments' they are 'Size aur color stock', 'Exchange bill' and 'Price tags'.
 */
export const businessFeatureLines = (kind: BusinessType): readonly string[] => catalogue[kind].lines
