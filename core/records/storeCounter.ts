import type { BusinessType } from './businessType.ts'

/**
 * Whether a kind has the whole counter: charges, remarks, salesman, split payments, GST, retail prices and estimates.
 * The other kinds that sell from the product list have the plain one.
 */
export const hasFullCounter = (type: BusinessType): boolean => type === 'general' || type === 'garments'
