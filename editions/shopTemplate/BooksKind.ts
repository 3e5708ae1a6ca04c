import type { DocFamily } from '#core/database/documents/docFamily.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import type { Tone } from '#kit/theme/styling.ts'
import type { BooksBill } from './bills/bill.ts'
import type { DeliveryOrder } from './deliveries/delivery.ts'
import type { GoodsWords } from './items/GoodsPages.ts'
import type { ItemUnit, StockItem } from './items/item.ts'
import type { PartyKind } from './items/rates.ts'
import type { KhataWords } from './parties/khata.ts'
import type { BooksCustomer, BooksSupplier, TradeCustomer } from './parties/party.ts'
import type { BooksPayment } from './parties/payment.ts'
import type { BooksPurchase, TradePurchase } from './purchases/purchase.ts'
import type { BooksQuotation } from './quotations/quotation.ts'
import type { Prefix, Values } from './records.ts'
import type { BooksReturn, TradeReturn } from './returns/return.ts'
import type { BooksSettings, TradeSettings } from './settings/settings.ts'
import type { BooksStockMove } from './stock/stockMove.ts'

// A kind describes itself to the template with one of these values. The database worker loads it too: no React here.

type Family<R, Index extends string = never> = DocFamily<Values<R>, Index>

/** The records that every kind keeps. A kind's own have further fields. */
interface BooksFamilies {
  settings: Family<BooksSettings>
  customers: Family<BooksCustomer>
  suppliers: Family<BooksSupplier>
  bills: Family<BooksBill>
  purchases: Family<BooksPurchase, 'supplier'>
  returns: Family<BooksReturn>
  payments: Family<BooksPayment>
  /** in auto parts and hardware */
  quotations?: Family<BooksQuotation>
}

/** A line of a return, alike for every kind. */
interface ReturnedLine {
  item: string
  name: string
  /** in base units */
  qty: number
  /** what is paid back for it */
  amount: number
  /** of one base unit, where it is not that of its line on the bill */
  cost?: number
  /** of its line on the bill, where the return tells them */
  unit?: string
  price?: number
}

/** Any kind on the template: it has bills, parties and their khata, whatever its goods and its stock are like. */
export interface BooksKind {
  id: 'autoparts' | 'hardware' | 'medical'
  prefix: Prefix
  families: BooksFamilies
  /** the `kind` of a payment or a return that concerns a supplier */
  supplierSide: 'sup' | 'dist'
  purchaseTotal(purchase: BooksPurchase): number
  returnTotal(goods: BooksReturn): number
  returnedLines(goods: BooksReturn): readonly ReturnedLine[]
  /** whether a return lowers the party's balance, instead of being paid in cash */
  isSetOff(goods: BooksReturn): boolean
  /** the shop's licence as it stands under its name on screens, slips and reports; empty for none */
  licence?(settings: BooksSettings): string
  words: BooksWords
}

/** The words in which the kinds differ. Pages take them from here and never ask which kind they show. */
export interface BooksWords {
  /** "Part", "Item", "Dawai" */
  item: string
  /** "Parts", "Items", "Dawaiyan" */
  items: string
  /** what the `site` of a bill, a payment and a customer is: "Gari" or "Site"; empty in a kind without one */
  site: string
  /** whom udhaar is given to: "customer / mechanic" */
  party: string
  /** what the bill's `delivery` is called on papers */
  freight: string
  /** the hint of the search in the list of bills */
  searchBills: string
  /** stands in the settings where bill numbers have no prefix, in place of "—" */
  noPrefix?: string
  /** in place of the usual ones: what counts a bill's lines, the button for a return, and what cancelling does */
  bill?: { lineCount: string; takeBack: string; whenCancelled: string }
  /** in place of the usual question before a return is deleted */
  deleteReturn?: string
  khata: KhataWords
}

export interface TradeWords extends BooksWords {
  /** who asks for quotations: "Mechanic", "Thekedar" */
  regular: string
  /** ends the note that a quotation's rates may change */
  whenRatesChange: string
  /** heads the column of the items' own numbers, in a kind that has them */
  itemNumber?: string
  /** the hints of the search fields */
  search: { all: string; counter: string }
  /** the heading of the customers among the search results */
  customersFound: string
  /** who can be chosen at the counter: "Customer / thekedar chunein" */
  chooseParty: string
  /** the counter's field for the cash that is handed over */
  cashGiven: string
  /** the field for a new vehicle or site, and the button that takes it */
  newSite: [label: string, button: string]
  goods: GoodsWords
}

interface TradeFamilies extends BooksFamilies {
  settings: Family<TradeSettings>
  items: Family<StockItem>
  customers: Family<TradeCustomer>
  quotations: Family<BooksQuotation>
  bills: Family<BooksBill, 'item'>
  purchases: Family<TradePurchase, 'item' | 'supplier'>
  returns: Family<TradeReturn, 'item'>
  stockMoves: Family<BooksStockMove>
  deliveries: Family<DeliveryOrder>
}

export interface Category {
  key: string
  label: string
  icon: IconKey
  tone: Tone
  /** the base unit and the larger units that a new item of it starts with */
  base: string
  units?: readonly ItemUnit[]
}

/** What the counter of a shop has, by its kind and its settings. */
interface CounterOptions {
  /** the GST in percent, where bills may carry it */
  gstPercent?: number
  /** name and commission in percent, where bills name a salesman */
  salesmen?: readonly { n: string; pct: number }[]
  /** the preference that keeps the held bills, where bills can be held */
  heldBillsKey?: string
  /** in a shop that delivers: the words of the switch that makes a delivery of the bill, and of the mark that it is on */
  delivery?: [offer: string, mark: string]
  /** the short name of the freight, on buttons */
  freight: string
  /** the same in a quotation, where it differs */
  quotationFreight?: string
  /** of the button that chooses the site, where it is no place on a map */
  siteIcon?: IconKey
  /** the cart of a sale can become a quotation */
  quotesCart?: boolean
  /** how rates are found, under the title */
  hint: string
}

/** Auto parts and hardware: items with units and a rate per party kind, stock in two places, quotations, deliveries. */
export interface TradeKind extends BooksKind {
  families: TradeFamilies
  words: TradeWords
  purchaseTotal(purchase: TradePurchase): number
  returnTotal(goods: TradeReturn): number
  returnedLines(goods: TradeReturn): readonly ReturnedLine[]
  /** retail first; a kind without a rate of its own takes that of the one before it */
  partyKinds: readonly PartyKind[]
  /** the party kinds that this shop works with */
  offeredPartyKinds(settings: TradeSettings): readonly PartyKind[]
  /** in the order in which they are offered; the last stands for every unknown key */
  categories: readonly Category[]
  /** how an item is named on stored lines, in tables and in exports */
  lineName(item: StockItem): string
  /** the unit in which an item goes onto a bill */
  sellingUnit(item: StockItem): string
  /** what tells an item from similar ones, in one line or two */
  itemDetails(item: StockItem): [string, string?]
  /** stands beside the rate of a line on the counter: "1 bori = 50 kg" */
  unitDetail?(item: StockItem): string
  /** what the search looks in besides name, brand and barcode */
  searchText(item: StockItem): string
  /** an item's own numbers, which the search finds however their blanks and dashes are typed */
  itemNumbers(item: StockItem): string[]
  counterOptions(settings: TradeSettings): CounterOptions
  delivery: {
    /** "Dealer order", "Delivery" */
    name: string
    /** the button that makes one for a bill */
    action: string
    numberText(no: number): string
    steps: readonly [string, string, string, string]
  }
}
