// The headings of what every list of goods has. A kind adds its own words, those that mean only one thing first.

/** "Company Name" is the goods' own only where nothing else names them. */
export const nameWords = [
  'item name',
  'product name',
  'medicine name',
  'part name',
  'item',
  'product',
  'dawai',
  'medicine',
  'name',
  'naam',
  'description',
  'particular',
  'title',
  'maal',
  'saman',
  'samaan',
  'نام',
  'آئٹم',
  'اشیاء',
]

export const barcodeWords = ['barcode', 'بار کوڈ']

export const stockWords = [
  'closing',
  'on hand',
  'in hand',
  'stock',
  'qty',
  'quantity',
  'tadaad',
  'tadad',
  'miqdar',
  'maujood',
  'ginti',
  'balance',
  'bal',
  'available',
  'سٹاک',
  'تعداد',
  'مقدار',
]

/** The headings of what goods cost the shop. A column that only says "Rate" is what it sells them at. */
export const costWords = [
  'purchase rate',
  'purchase price',
  'cost price',
  'unit cost',
  'p rate',
  'p price',
  'cost',
  'purchase',
  'trade',
  'tp',
  'pp',
  'cp',
  'pur rate',
  'pur price',
  'net rate',
  'khareed',
  'kharid',
  'laagat',
  'buy',
  'pur',
  'dp',
  'خرید',
]

export const saleWords = [
  'sale rate',
  'sale price',
  'selling price',
  'unit price',
  'unit rate',
  's rate',
  's price',
  'sale',
  'retail',
  'rp',
  'sp',
  'r rate',
  'selling',
  'sell',
  'farokht',
  'bech',
  'bikri',
  'فروخت',
  'mrp',
  'qeemat',
  'price',
  'rate',
  'قیمت',
  'ریٹ',
]

/**
 * What a rate is not: an earlier one, a sum, a part of the price, that of a dozen or carton. "Household Item" and "Item
 * Discription" are names.
 */
export const notRates = [
  ' old',
  'purana',
  'purani',
  'value',
  'amount',
  'profit',
  'margin',
  'disc ',
  'disc%',
  'discount',
  'gst',
  'tax',
  'doz',
  'dzn',
  'darjan',
  'carton',
  'ctn',
]
