/** The fourteen business kinds, in the order in which every list shows them. */
export const businessTypes = [
  'general',
  'mobile',
  'garments',
  'easypaisa',
  'dinaro',
  'airvane',
  'inkvora',
  'medical',
  'hardware',
  'autoparts',
  'caravo',
  'computer',
  'voltaq',
  'distributor',
] as const

/** An account's kind of business, chosen once. The value is also its stored id. */
export type BusinessType = (typeof businessTypes)[number]

const names: Record<BusinessType, { long: string; short: string; edition: string }> = {
  general: { long: 'General Store', short: 'General Store', edition: 'Tallivo General Store' },
  mobile: { long: 'Mobile Shop', short: 'Mobile Shop', edition: 'Tallivo Mobile Shop' },
  garments: { long: 'Garments / Kapra', short: 'Garments', edition: 'Tallivo Garments & Shoes' },
  easypaisa: { long: 'EasyPaisa / JazzCash', short: 'EasyPaisa Shop', edition: 'Tallivo EasyPaisa Point' },
  dinaro: { long: 'Dinaro Restaurant', short: 'Dinaro', edition: 'Dinaro' },
  airvane: { long: 'Airvane (Travel Agency)', short: 'Airvane', edition: 'Airvane' },
  inkvora: { long: 'Inkvora (Printing Press)', short: 'Inkvora', edition: 'Inkvora' },
  medical: { long: 'Medical Store (Pharmacy)', short: 'Medical Store', edition: 'Tallivo Medical Store' },
  hardware: { long: 'Hardware & Paint Store', short: 'Hardware & Paint', edition: 'Tallivo Hardware & Paint' },
  autoparts: { long: 'Auto Parts POS', short: 'Auto Parts', edition: 'Tallivo Auto Parts' },
  caravo: { long: 'Caravo (Umrah & Travel ERP)', short: 'Caravo', edition: 'Tallivo Caravo' },
  computer: { long: 'Computer Shop (Laptop / PC)', short: 'Computer Shop', edition: 'Tallivo Computer Shop' },
  voltaq: { long: 'Electric & Sanitary Store', short: 'Electric & Sanitary', edition: 'Tallivo Electric & Sanitary' },
  distributor: { long: 'Distributor / Order Booker', short: 'Distributor', edition: 'Tallivo Distributor' },
}

/** The kind with this stored id; none for an empty or unknown one. */
export function readBusinessType(id: unknown): BusinessType | undefined {
  return businessTypes.find((type) => type === id)
}

export const businessTypeLongName = (type: BusinessType): string => names[type].long
export const businessTypeShortName = (type: BusinessType): string => names[type].short
/** The window title of a kind. */
export const editionTitle = (type: BusinessType): string => names[type].edition
/** The edition title as a part of file names. */
export const editionFileTitle = (type: BusinessType): string =>
  names[type].edition.replaceAll(' & ', '_').replaceAll(' ', '_')

const taglines: Record<BusinessType, string> = {
  general: 'General Store',
  mobile: 'Mobiles • Accessories',
  garments: 'Garments • Fashion',
  easypaisa: 'Mobile Account • Bills • Load',
  dinaro: 'Restaurant • Fast Food',
  airvane: 'Travel Agency • Air Tickets',
  inkvora: 'Flex • Panaflex • Printing',
  medical: 'Pharmacy • Medical Store',
  hardware: 'Hardware • Paint • Sanitary',
  autoparts: 'Car • Bike • Rickshaw • Truck parts',
  caravo: 'Umrah • Hajj • Air Tickets',
  computer: 'Laptops • PC • Accessories',
  voltaq: 'Electric • Sanitary • Wiring • Fittings',
  distributor: 'Wholesale • Distribution • Van Delivery',
}

/** The line under the shop's name on everything it prints. */
export const businessTagline = (type: BusinessType): string => taglines[type]

/**
 * Whether a kind has the whole counter: charges, remarks, salesman, split payments, GST, retail prices and estimates.
 * The other kinds that sell from the product list have the plain one.
 */
export const hasFullCounter = (type: BusinessType): boolean => type === 'general' || type === 'garments'
