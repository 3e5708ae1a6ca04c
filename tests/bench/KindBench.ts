import type { Locator, Page } from 'playwright-core'
import type { ShopFiller } from './fiveYearShop.ts'

/** One press whose answer is timed. */
export interface Press {
  /** what the user does before, which is not timed */
  prepare?(page: Page, round: number): Promise<unknown>
  /** the name of a key, or what is clicked */
  press: string | ((page: Page) => Locator)
  /** A text that the press brings onto the page. Choose one that comes with the figures, not with their placeholder. */
  shows: string
  /** what the user does then, such as scrolling: not timed, but its page tasks count */
  after?(page: Page): Promise<unknown>
  /** how the user gets back, so that the next press can follow */
  leave?(page: Page): Promise<unknown>
}

/** What `npm run bench -- <kind>` needs to know of a kind: `kinds/<kind>.ts` exports it as `bench`. */
export interface KindBench {
  /** the shop in a few words, for the heading */
  shop: string
  fill(shop: ShopFiller): void
  /** `button`: how the label begins that leads to it from the home, or one for each step; `ready`: a selector of its first field */
  mainJob: { button?: string | string[]; ready: string }
  /** Begins at the main job. Each word is typed letter by letter until the element `results` contains it. */
  search: { prepare?(page: Page): Promise<unknown>; words: string[]; results: string }
  /** Begins at the main job, where goods have bar codes: the code of each scan, and a text that only it brings onto the page. */
  scan?: { code(scan: number): string; shows(scan: number): string }
  /** Begins at the main job, and is done seven times. */
  save: Press
  /** By their labels. They begin at the home, one after another. */
  menu: Record<string, Press>
  /** a report over all time; begins at the home */
  report?: Press
  /** further ones by their names; the first begins at the home, and each where the one before has left */
  reports?: Record<string, Press>
  /** longer work by its name, with the milliseconds it may take; in a row like `reports`, and measured last */
  jobs?: Record<string, Press & { limit: number }>
  /** where they are tighter than those of every kind */
  limits?: { ready: number; loaded: number; heap: number }
}
