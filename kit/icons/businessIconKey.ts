/*
 * Gives each business kind the key of its coloured icon through one fixed table.
 */
import type { BusinessType } from '../../core/kinds.ts'
import type { FeatureIconKey } from './IconKey.ts'

/**
 * The full `Record` makes a new `BusinessType` without an icon a type error, as is a key missing
 * from `featureIcons`.
 */
const icons: Record<BusinessType, FeatureIconKey> = {
  general: 'store',
  mobile: 'phone',
  garments: 'shirt',
  easypaisa: 'easypaisa',
  dinaro: 'food',
  airvane: 'ticket',
  inkvora: 'printer',
  medical: 'medical',
  hardware: 'hardware',
  autoparts: 'autoparts',
  caravo: 'caravo',
  computer: 'computer',
  voltaq: 'mistri',
  distributor: 'distributor',
}

/** The icon that stands for a business kind. */
export const businessIconKey = (kind: BusinessType): FeatureIconKey => icons[kind]
