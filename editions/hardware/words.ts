import type { TradeWords } from '../books/BooksKind.ts'
import { tradeKhataWords } from '../books/parties/khata.ts'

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
  newSite: ['Nayi site (jaise Plot 45, Model Town)', 'Ye site lagayein'],
}
