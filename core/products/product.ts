import { decimal, flag, integer, text } from '../database/field.ts'
import { type RecordOf, recordTable } from '../database/recordTable.ts'

/** Stands for a photo that the server has and this device has not fetched yet. It never leaves the device. */
export const photoToCome = 'to come'

export const products = recordTable(
  'products',
  {
    name: text(),
    category: text('General'),
    purchasePrice: decimal(),
    salePrice: decimal(),
    wholesalePrice: decimal(),
    stockQuantity: decimal(),
    barcode: text(),
    /** a photo's URL, or the picture itself as a data URL */
    imageUrl: text(),
    /** lent out, so the counter never refuses it for lack of stock */
    isRental: flag(),
    unit: text('Pcs'),
    lowStockAlert: decimal(5),
    expiryDate: text(),
    createdAt: integer(),
    uid: text(),
    updatedAt: integer(),
    /** what counts have corrected in the stock so far: of two people who count one shelf, the second corrects only the rest */
    corrected: decimal(),
  },
  { entity: 'product', autoincrement: true },
)

export type Product = RecordOf<typeof products>
