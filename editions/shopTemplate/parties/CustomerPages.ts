import type { ReactNode } from 'react'
import type { Figure } from '#editions/shared/dashboard/DashboardPage.tsx'
import type { PageAction } from '#kit/frame/Page.tsx'
import type { ListFilter } from '#kit/shapes/useFoundRows.ts'
import type { Tone } from '#kit/theme/styling.ts'
import type { TradeStore } from '../BooksStore.ts'
import type { TradeCustomer } from './party.ts'

type FilterChoice = ListFilter<TradeCustomer>['choices'][number]

/** What a kind's list of customers, their khata and their form have of their own. */
export interface CustomerPages {
  words: {
    title: string
    phoneTitle: string
    subtitle: string
    searchHint: string
    exportTitle: string
    newTitle: string
    nameLabel: string
    sitesLabel: string
    /** "Gariyan", "Sites" */
    sites: string
    oldest: string
  }
  tones: Record<string, Tone>
  /** the column of the table between the kind and the dues */
  column: { label: string; text(customer: TradeCustomer): string }
  /** ends the second line of a phone's row */
  rowDetail(customer: TradeCustomer): string
  /** the columns of the export between the kind and the phone */
  exported: readonly (readonly [label: string, text: (customer: TradeCustomer) => string])[]
  /** the third figure over the list */
  figure(books: TradeStore): Figure & { filter?: string }
  /** the chips before and after the usual ones, and further filters */
  filters(books: TradeStore): { kinds: FilterChoice[]; last?: FilterChoice[]; more?: ListFilter<TradeCustomer>[] }
  /** a kind whose customers have a city and a salesman names the salesmen */
  salesmen?(books: TradeStore): readonly string[]
  /** further buttons of a khata, and what stands under its "Maloomat" */
  actions?(books: TradeStore, customer: TradeCustomer): PageAction[]
  info(books: TradeStore, customer: TradeCustomer): ReactNode
}
