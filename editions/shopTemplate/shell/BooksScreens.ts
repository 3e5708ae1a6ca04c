import type { ComponentType } from 'react'
import type { PageAction } from '#kit/frame/Page.tsx'
import type { MenuEntry } from '#shell/menu/MenuEntry.ts'
import type { BooksStore, TradeStore } from '../BooksStore.ts'
import type { BooksBill } from '../bills/bill.ts'
import type { CounterKeys } from '../counter/counterKeys.ts'
import type { GoodsPages } from '../items/GoodsPages.ts'
import type { StockItem } from '../items/item.ts'
import type { BillLayout } from '../papers/billPaper.ts'

/** The page's side of a kind's description: what it adds to the template's screens. */
export interface BooksScreens {
  /** all that can be opened, by id; the template's screens open `entries.cust`, never another screen directly */
  entries: Readonly<Record<string, MenuEntry>>
  billLayout: BillLayout
  /** the side menu counts the open quotations on its row of bills, so that page leads to them */
  quotationsUnderBills?: boolean
  /** further rows of a bill's page, such as that its prescription was seen */
  billRows?(bill: BooksBill): [label: string, value: string][]
  /** further buttons of a bill's page, such as the challan */
  billActions?(books: BooksStore, bill: BooksBill): PageAction[]
  /** Opens the form of a new dealer order or delivery for a bill. */
  editDelivery?(books: TradeStore, bill: BooksBill): Promise<unknown>
  /** the form for goods that come back from a bill, in place of the template's */
  ReturnForm?: ComponentType<{ id: string }>
  /** for the template's items, purchases and returns; the pharmacy has its own */
  goods?: GoodsPages
  /** for the template's counter; the pharmacy has its own */
  counter?: {
    keys: CounterKeys
    /** the kind's tool that fills a cart, offered on phones */
    tool: MenuEntry
    shades?: {
      isTinted(item: StockItem): boolean
      /** answers the line's new shade, empty for none */
      pick(books: TradeStore, cust: string, shade: string): Promise<string | undefined>
    }
  }
}
