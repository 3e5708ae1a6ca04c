import { type DocOf, docFamily } from './docFamily.ts'
import { text } from './field.ts'

/** Ties a product to its garment article, size and colour; the document's key is the product's uid. */
export const garmentVariants = docFamily('variants', '', { article: text(), size: text(), color: text() })

export type GarmentVariant = Omit<DocOf<typeof garmentVariants>, 'updatedAt'>

export const variantName = (article: string, color: string, size: string): string =>
  [article, color, size].filter(Boolean).join(' - ')

/** One colour and size of an article, whatever the letter case. */
export const combinationKey = (color: string, size: string): string => `${color}|${size}`.toLowerCase()
