import type { TradeWords } from '#editions/shopTemplate/BooksKind.ts'
import { tradeKhataWords } from '#editions/shopTemplate/parties/khata.ts'

export const words: TradeWords = {
  item: 'Item',
  items: 'Items',
  site: 'Site',
  party: 'customer / thekedar',
  regular: 'Thekedar',
  freight: 'Delivery',
  khata: tradeKhataWords,
  whenRatesChange: 'sariya / cement ka rate badla to quotation khud update karein',
  search: {
    all: 'Item, size, thekedar ya bill # dhoondein',
    counter: 'Item, size ya barcode likhein...',
  },
  searchBills: 'Bill #, customer, site ya item',
  customersFound: 'THEKEDAR / CUSTOMERS',
  chooseParty: 'Customer / thekedar chunein',
  cashGiven: 'Cash diya',
  newSite: ['Nayi site (jaise Plot 45, Model Town)', 'Ye site lagayein'],
  goods: {
    list: {
      title: 'Stock / Items',
      phoneTitle: 'Stock / Maal',
      exportTitle: 'Stock list',
      search: 'Item, brand, size ya barcode',
    },
    pickerSearch: 'Item dhoondein',
    godamSearch: 'Item dhoondein',
    form: {
      subtitle: 'Cement, sariya, pipe, paint, sanitary ...',
      name: 'Naam (jaise Shaheen Cement 50kg)',
      group: 'Group (sizes ke liye)',
      sampleGroup: 'Shaheen PVC Pipe',
      size: 'Size (1", 12mm ...)',
      help: 'Ek hi cheez ke alag sizes ko ek group dein: sab sath dikhein ge aur rate ek sath badle ga.',
      base: 'Base unit (bori, kg, ft, litre, piece ...)',
      unit: 'Unit (length, gallon)',
    },
    purchase: {
      title: 'Purchase',
      formSubtitle: 'Truck aya — maal godam mein chadhayein',
      truck: 'Truck / gari',
      truckColumn: 'Truck',
      kiraya: 'Kiraya (truck)',
      mazdoori: 'Mazdoori (utarwai)',
      spread: 'Kiraya aur mazdoori har item ki laagat mein khud jur jaye gi.',
      spreadOver: (unit, amount) =>
        `Kiraya aur mazdoori har ${unit} ki laagat mein khud jur jaye gi (${amount} / ${unit}).`,
    },
    returns: {
      title: 'Wapsi (Return)',
      toSupplier: 'Supplier ko wapas',
      toSupplierTitle: 'Supplier ko maal wapas',
      toSupplierSum: 'Supplier ko wapas',
    },
  },
}
