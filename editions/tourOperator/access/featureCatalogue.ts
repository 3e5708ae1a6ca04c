/** A part of the program that the agency can switch off. Each is on until the agency says otherwise. */
export interface AgencyFeature {
  /**
   * The word under which the settings' `features` map stores a switch. `isFeatureOnIn` counts a
   * key without a stored value as on, so a renamed key would turn a feature on again that the
   * agency had switched off. A module without an entry in `moduleFeatures` uses its own name here:
   * "packages" must be spelled as in `modules`, or its switch no longer reaches the page.
   */
  key: string
  /**
   * Need not equal the side menu's label: "Online Flight Search" here is "Flight Search" there.
   */
  label: string
  description: string
  /**
   * Not unique, so it cannot identify a feature: "ticket" stands for both Flight Tickets and
   * Ticket Invoice.
   */
  icon: string
  /** other parts rest on it, so it has no switch */
  alwaysOn?: boolean
}

/**
 * All four parameters are strings, so the compiler does not notice when two are swapped; the icon
 * comes before the label. `alwaysOn` stays undefined, which `features.ts` reads as switchable.
 */
const feature = (key: string, icon: string, label: string, description: string): AgencyFeature => ({
  key,
  icon,
  label,
  description,
})

/**
 * Takes the same four arguments as `feature`. The flag keeps the key out of the `switchable` set
 * in `features.ts`, so a stored switch is not even looked at: with `{ mutamers: false }` the
 * feature "mutamers" is still on.
 */
const fixed = (...described: Parameters<typeof feature>): AgencyFeature => ({
  ...feature(...described),
  alwaysOn: true,
})

/** The features by group, in the order of the switchboard. */
export const agencyFeatureCatalogue: Readonly<Record<string, readonly AgencyFeature[]>> = {
  'Umrah & Hajj': [
    fixed('mutamers', 'pilgrims', 'Mutamers (Pilgrims)', 'Passport, MOFA aur visa status'),
    fixed('groups', 'groups', 'Tour Groups', 'Group, members aur wasooli'),
    fixed('vouchers', 'voucher', 'Hotel Vouchers', 'Hotel, transport aur flights'),
    feature('packages', 'caravo', 'Packages', 'Umrah packages ka catalogue'),
    feature('pkgentry', 'package_entry', 'Package Entry', 'Poore package ka ek voucher'),
    feature('hbookings', 'hotel', 'Hotel Bookings', 'Sirf hotel ki booking'),
    feature('vt', 'visa', 'Visa & Transport', 'Visa aur gari ka record'),
  ],
  Ticketing: [
    feature('tickets', 'ticket', 'Flight Tickets', 'Ticket, refund aur void'),
    feature('flights', 'flights', 'Online Flight Search', 'Fare search, PNR hold aur issue'),
    feature('pnrblocks', 'seats', 'PNR / Seat Blocks', 'Group seats khareedna aur bechna'),
    feature('tk_credit', 'pending', 'Credit Tickets', 'Udhaar ticket aur due date'),
    feature('tk_reissue', 'transfer', 'Reissue', 'Date change par naya ticket'),
    feature('tk_bin', 'trash', 'Recycle Bin', 'Delete kiye ticket wapas layein'),
  ],
  'Ticket Form': [
    feature('tk_multi', 'customers', 'Multi Passenger', 'Ek PNR par kai passengers'),
    feature('tk_segs', 'route', 'Flight Segments', 'Connecting aur return flights'),
    feature('tk_fare', 'calculator', 'Fare Breakdown', 'Fare aur taxes alag alag'),
    feature('tk_passport', 'passport', 'Passport Fields', 'Passport number aur expiry'),
    feature('tk_slips', 'printer', 'Passenger Slips', 'Har passenger ki alag slip'),
  ],
  Invoices: [
    feature('inv_ticket', 'ticket', 'Ticket Invoice', 'Tickets ka bill'),
    feature('inv_refund', 'return', 'Refund Invoice', 'Refund ka credit note'),
    feature('inv_visa', 'visa', 'Visa Invoice', 'Visa ka bill'),
    feature('inv_transport', 'transport', 'Transport Invoice', 'Gari ka bill'),
    feature('inv_general', 'invoice', 'General Invoice', 'Har qisam ki service ka bill'),
    feature('inv_quick', 'quick', 'Quick Invoice', 'Chhota aur jaldi bill'),
  ],
  Accounts: [
    fixed('ledger', 'ledger', 'Financial Ledger', 'Cash book aur receivables'),
    feature('coa', 'chart_accounts', 'Chart of Accounts', 'Heads aur opening balances'),
    feature('entryv', 'journal', 'Entry Vouchers', 'Journal aur direct posting'),
    feature('expenses', 'expense', 'Office Expenses', 'Kiraya, salary aur bills'),
    feature('currency', 'currency', 'Currency Exchange', 'SAR / USD / AED khareed-farokht'),
    feature('forex', 'bank', 'Forex Tab', 'Ledger mein currency ka tab'),
    feature('inventory', 'stocks', 'Inventory & POS', 'Saman ka stock aur counter sale'),
  ],
  Parties: [
    feature('tk_agents', 'agents', 'Agents & Customers', 'Sub-agent aur customer ka khata'),
    feature('tk_payments', 'payments', 'Payments Desk', 'Receipt aur payment vouchers'),
    feature('clients', 'parties', 'Clients', 'Sab clients ki ek list'),
    feature('suppliers', 'suppliers', 'Suppliers & FAM', 'Shirka, airline aur transport'),
  ],
  'Tools & Security': [
    feature('t_wa', 'phone', 'WhatsApp', 'Documents par WhatsApp button'),
    feature('t_verify', 'qr', 'Voucher Verify', 'Hotel voucher ka QR check'),
    feature('social', 'social', 'Social Media Post', 'Packages ka flyer'),
    feature('booking', 'web', 'Booking Dashboard', 'Booking website app ke andar'),
    feature('google', 'imei_search', 'Google', 'Search app ke andar'),
    feature('tk_md', 'profit', 'MD Password', 'Staff se cost aur profit chhupayein'),
    feature('t_2fa', 'warranty', 'Two-Factor Login', 'Login par 6-digit code'),
    feature('t_actlog', 'log', 'Activity Log', 'Kis ne kab kya kiya'),
  ],
}

/**
 * The groups one after the other, without their names. `features.ts` builds its set of switchable
 * keys from this list when it loads, so a feature added to a group above can be switched off
 * without further registration. A new invoice type must also be entered in `invoiceGroups` there,
 * or the keys that stand for several types will not count it.
 */
export const agencyFeatures: readonly AgencyFeature[] = Object.values(agencyFeatureCatalogue).flat()
