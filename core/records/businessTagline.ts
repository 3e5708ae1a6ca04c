import type { BusinessType } from './businessType.ts'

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
