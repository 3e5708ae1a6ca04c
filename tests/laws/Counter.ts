import type { DateRange } from '#core/formats/dates.ts'

/** `bank` is all money that never lies in the drawer: a card, a transfer, JazzCash. */
export type Way = 'cash' | 'bank'

export type Goods = 'usual' | 'dearer'

/** One number, or the same figure at each place of the program that shows it. */
export type Figure = number | Readonly<Record<string, number>>

/** What a bill has besides its pieces. */
export interface Terms {
  /** the cash that is paid at once on udhaar */
  paid?: number
  /** off the whole bill */
  discount?: number
  /** of a piece, in place of its usual 1,000 */
  price?: number
}

/** What a shop can be asked. */
export interface Figures {
  /** pieces */
  stock?: Figure
  /** what Ali owes; below 0 the shop owes him */
  owes?: Figure
  /** what all customers owe */
  receivable?: Figure
  /** what the open bills ask for, as in a restaurant */
  open?: Figure
  /** what Karim is owed for his goods; below 0 he has an advance */
  owed?: Figure
  /** the cash that should be in the drawer at the end of the day */
  drawer?: Figure
  /** what the day's count found too much; below 0 it was missing */
  difference?: Figure
  /** what came in by bank on the day, less what went out */
  bank?: Figure
  /** of the day */
  sale?: Figure
  /** what the day's sales earned */
  profit?: Figure
  /** the same after expenses and losses */
  netProfit?: Figure
}

/**
 * What people do at one counter of a shop, each through the program's own operation, as its screen calls it. Whatever is
 * sold, a piece costs 600 and goes for 1,000. Ali and Sana buy, Karim supplies. What is made gives its key.
 *
 * A kind leaves out what it does not have, and the laws that need it pass it by.
 */
export interface Counter {
  /** Ali, Sana and Karim are entered, and 100 pieces. No money has moved yet. */
  open(): Promise<unknown>
  figures(day: DateRange): Figures

  /** sells to Ali */
  sell(pieces: number, way: Way | 'udhaar', terms?: Terms): Promise<string>
  /** Ali is told a price for so many pieces; with `sellQuoted` he takes them for it, on udhaar */
  quote?(pieces: number): Promise<string>
  sellQuoted?(quotation: string): Promise<unknown>
  /** a box of ten, which costs ten pieces, and so many beside it, on udhaar */
  sellBox?(pieces: number): Promise<string>
  /** three pieces and a dearer one, which costs 900 and goes for 1,500, in cash */
  sellBoth?(terms: Terms): Promise<string>
  /** on udhaar to Bilal, who is entered first where this counter does not know him; gives what his khata then says */
  sellToBilal?(pieces: number): Promise<number>
  /** to Ali in installments, `down` of it at once in cash */
  sellOnPlan?(pieces: number, down: number): Promise<string>
  /** Ali's, in cash, for what he bought on this bill */
  payInstallment?(bill: string, amount: number): Promise<string>
  deleteInstallment?(installment: string): Promise<unknown>
  /** Ali leaves a device to be repaired, and pays so much of it in advance, in cash */
  takeRepair?(advance: number): Promise<string>
  /** the device is handed over, and so much was charged in all; the rest is paid in cash */
  endRepair?(job: string, charges: number): Promise<unknown>
  /** an open bill that is to be paid at the end, as in a restaurant */
  serve?(pieces: number): Promise<string>
  pay?(bill: string, way: Way): Promise<unknown>
  /** what stands on the bill moves to the other one */
  merge?(bill: string, into: string): Promise<unknown>
  /** so many pieces go on a bill of their own, which is given */
  split?(bill: string, pieces: number): Promise<string>
  /** what the bill still asks Ali for, on paper and in lists */
  asks?(bill: string): Figure
  /** all goods come back, and the money goes back the way it came, as far as the form offers that */
  takeBack?(bill: string): Promise<unknown>
  /** the same, but Ali gets only so much of the price */
  takeBackFor?(bill: string, amount: number): Promise<unknown>
  /** so many pieces come back; gives the bill on which the others now stand */
  takeBackPart?(bill: string, pieces: number, goods?: Goods): Promise<string>
  /** nothing came back of this bill */
  deleteReturn?(bill: string): Promise<unknown>
  /** so many pieces come back, and as many of these goods are taken */
  exchange?(bill: string, pieces: number, goods: Goods): Promise<unknown>
  /** the bill was a mistake */
  cancel?(bill: string): Promise<unknown>
  /** of the journey on this ticket: the new one is on udhaar, like a piece */
  changeDate?(bill: string): Promise<unknown>
  /** takes the bill out of the books, and gives what brings it back */
  remove?(bill: string): Promise<() => Promise<unknown>>
  /** the bill should have had so many pieces, or this price */
  correct?(bill: string, pieces: number, price: number): Promise<unknown>
  /** the bill was paid this way */
  changeWay?(bill: string, way: Way): Promise<unknown>
  /** the bill was Sana's */
  giveToSana?(bill: string): Promise<unknown>

  /** from Ali, on his khata */
  receive?(amount: number, way: Way): Promise<string>
  deletePayment?(payment: string): Promise<unknown>
  /** to Ali, in cash, of what the shop owes him */
  payOut?(amount: number): Promise<unknown>
  deleteAli?(): Promise<unknown>
  /** what Ali owed, and Karim was owed, before the program came; below 0 an advance */
  openAli?(balance: number): Promise<unknown>
  openKarim?(balance: number): Promise<unknown>

  /** from Karim, `paid` of it at once in cash */
  buy?(pieces: number, paid: number): Promise<string>
  /** the same, but all of it is paid at once by bank */
  buyByBank?(pieces: number): Promise<string>
  correctPurchase?(purchase: string, rate: number): Promise<unknown>
  deletePurchase?(purchase: string): Promise<unknown>
  buyBox?(): Promise<unknown>
  /** ten pieces at this rate, which go for this price from now on, on account */
  buyAt?(rate: number, price: number): Promise<string>
  /** what was bought were as many of the dearer goods, at their usual rate */
  correctGoods?(purchase: string): Promise<unknown>
  /** it was of so many pieces, on account; where a purchase cannot be changed it is deleted and typed anew */
  correctPieces?(purchase: string, pieces: number): Promise<unknown>
  /** so many pieces were there when the program came */
  correctOpening?(pieces: number): Promise<unknown>
  /** to Karim, who gives so much cash for it at once */
  sendBack?(pieces: number, cash: number): Promise<unknown>
  /** to Karim, on his account */
  paySupplier?(amount: number, way: Way): Promise<unknown>
  /** from Karim, in cash, of what he was paid in advance */
  getBack?(amount: number): Promise<unknown>

  /** so many pieces were found */
  count?(pieces: number): Promise<unknown>
  /** so many pieces broke */
  throwAway?(pieces: number): Promise<unknown>
  /** all pieces are past their date and go into the bin */
  throwExpired?(): Promise<unknown>
  /** from now on a piece goes for this */
  setPrice?(price: number): Promise<unknown>
  /** from now on bills carry GST */
  chargeGst?(percent: number): Promise<unknown>
  /** on tea, out of the drawer */
  spend?(amount: number): Promise<unknown>
  /** the same, written down under this day, where expenses have a date and can be changed */
  spendOn?(day: DateRange, amount: number): Promise<string>
  correctExpense?(expense: string, amount: number): Promise<unknown>
  deleteExpense?(expense: string): Promise<unknown>
  /** what the owner reads of the last deed in the log of his staff */
  log?(): string
  /** gives the backup file */
  backUp?(): Promise<Uint8Array | string>
  restore?(file: Uint8Array | string): Promise<unknown>
  /** the evening's cash */
  closeDay?(counted: number): Promise<unknown>
}

/** Ends a law that asks for what the kind does not have. */
export class NotForThisKind extends Error {}
