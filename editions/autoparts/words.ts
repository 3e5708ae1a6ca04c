import type { TradeWords } from '../books/BooksKind.ts'
import { tradeKhataWords } from '../books/parties/khata.ts'

export const words: TradeWords = {
  item: 'Part',
  items: 'Parts',
  site: 'Gari',
  party: 'customer / mechanic',
  regular: 'Mechanic',
  freight: 'Bilty / kiraya',
  khata: tradeKhataWords,
  whenRatesChange: 'company rate badla to quotation khud update karein',
  search: {
    all: 'Part no., OEM, naam, gari ya bill # dhoondein',
    counter: 'Part no., OEM, naam ya gari likhein...',
  },
  searchBills: 'Bill #, party, gari, salesman ya part',
  customersFound: 'CUSTOMERS / DEALERS',
  chooseParty: 'Customer / mechanic / dealer chunein',
  newSite: ['Gari / reg no. (jaise Corolla LEA-1234)', 'Ye gari lagayein'],
}
