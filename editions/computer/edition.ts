import { plainStore } from '#editions/generalStore/edition.ts'
import type { Edition } from '#shell/Edition.ts'

export const computerShop: Edition = {
  ...plainStore,
  sampleItems: [
    ['Laptop Core i5 8th Gen', 1, 58000],
    ['Wireless Mouse', 1, 1200],
    ['SSD 256 GB', 1, 6500],
  ],
}
