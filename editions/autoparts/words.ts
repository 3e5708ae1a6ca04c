/*
 * Supplies the wording with which the shared shop screens speak of an auto parts shop. It is
 * almost entirely fixed text, grouped by the place where it is shown; one entry is a function,
 * because its sentence contains values.
 */
import type { TradeWords } from '#editions/shopTemplate/BooksKind.ts'
import { tradeKhataWords } from '#editions/shopTemplate/parties/khata.ts'

/**
 * The type annotation makes the compiler check this object against the words a trade has to give.
 * Code may build a word into a sentence, as the counter does when it lower-cases its kind's item
 * word for an unknown barcode, so single words should stay short nouns. What a sale calls its site
 * is a vehicle here.
 */
export const words: TradeWords = {
  item: 'Part',
  items: 'Parts',
  site: 'Gari',
  party: 'customer / mechanic',
  regular: 'Mechanic',
  freight: 'Bilty / kiraya',
  khata: tradeKhataWords,
  whenRatesChange: 'company rate badla to quotation khud update karein',
  itemNumber: 'Part no.',
  search: {
    all: 'Part no., OEM, naam, gari ya bill # dhoondein',
    counter: 'Part no., OEM, naam ya gari likhein...',
  },
  searchBills: 'Bill #, party, gari, salesman ya part',
  noPrefix: 'Badlein',
  customersFound: 'CUSTOMERS / DEALERS',
  chooseParty: 'Customer / mechanic / dealer chunein',
  cashGiven: 'Abhi diye',
  newSite: ['Gari / reg no. (jaise Corolla LEA-1234)', 'Ye gari lagayein'],
  goods: {
    list: {
      title: 'Parts / Stock',
      phoneTitle: 'Parts / Stock',
      exportTitle: 'Parts / stock list',
      search: 'Part no., OEM, naam, brand ya gari (Corolla 2016)',
    },
    pickerSearch: 'Part no. / naam dhoondein',
    godamSearch: 'Part ya part no. dhoondein',
    form: {
      subtitle: 'Engine, brake, suspension, filter, oil, electrical ...',
      name: 'Naam (jaise Oil Filter Corolla)',
      group: 'Alternate group (same part)',
      sampleGroup: 'Oil filter Corolla',
      size: 'Size / side (Front, LH, 0.25 ...)',
      help: 'Ek hi part ke alag brands ko ek group dein: part kholne par doosre brand sath dikhein ge.',
      base: 'Base unit (pc, set, litre, can ...)',
      unit: 'Unit (dzn, ctn, set)',
    },
    purchase: {
      title: 'Purchase / Import',
      formSubtitle: 'Maal aya — landed cost ke sath stock mein chadhayein',
      truck: 'Cargo / bilty #',
      truckColumn: 'Cargo / bilty',
      kiraya: 'Bilty / cargo kiraya',
      mazdoori: 'Custom / loading / kharcha',
      spread: 'Kiraya aur kharcha har part ki laagat mein khud jur jaye ga (landed cost).',
      // The unit appears twice, in the sentence and behind the amount: with "pc" and 12 the text
      // ends in "(12 / pc)". The amount is inserted as it comes, so any formatting has to be done
      // before the call.
      spreadOver: (unit, amount) =>
        `Landed cost: kiraya aur kharcha har ${unit} ki laagat mein jur gaya (${amount} / ${unit}).`,
    },
    returns: {
      title: 'Wapsi / Claim',
      toSupplier: 'Supplier / company claim',
      toSupplierTitle: 'Supplier / company claim',
      toSupplierSum: 'Supplier / claim',
    },
  },
}
