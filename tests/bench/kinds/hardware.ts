/*
 * Fills the common trade shop with hardware goods and adds daily expenses and day closings for the
 * Kharche and Day Closing screens. The bench itself is the shared trade bench with this shop's
 * search words and screen texts; only its fill is replaced, which is why fill stands after the
 * spread.
 */
import { dayClosingId } from '#editions/hardware/closing/dayClosing.ts'
import { expenseCategories } from '#editions/hardware/expenses/expense.ts'
import { hardware } from '#editions/hardware/kind.ts'
import type { KindBench } from '../KindBench.ts'
import { fillTradeShop, tradeBench } from '../tradeShop.ts'

const names = ['Cement', 'Sariya', 'Emulsion', 'PVC Pipe', 'Bib Cock', 'Qabza', 'Taala']
const days = 1_826

export const bench: KindBench = {
  ...tradeBench('Item, size ya barcode', ['qabza', 'taala'], {
    'Stock / Items': 'items • maal',
    'Aaj ka Rate': '10000 items par',
    'Paint Shade': 'Save kiye formule',
    'Thekedar / Udhaar': 'Naya ',
    Delivery: 'loader / rickshaw',
    Kharche: 'Kis cheez par kitna',
    'Day Closing': 'Pichle din',
  }),
  fill(shop) {
    // Number 10 becomes "PVC Pipe 10" in Group 10; names repeat after 7 and groups after 300.
    fillTradeShop(shop, hardware, (number) => ({
      name: `${names[number % names.length]} ${number}`,
      group: `Group ${number % 300}`,
    }))
    const { expenses, closings } = hardware.families
    // Stops at 1,825, so number 1,826 gets neither expenses nor a closing.
    for (let number = 1; number < days; number++) {
      const date = shop.timeOf(number, days)
      for (const { key } of expenseCategories.slice(0, 4))
        shop.add(expenses, { date, cat: key, amount: 100 + shop.pick(900) }, date)
      // setHours returns the timestamp of local midnight and changes just the new Date, so date
      // keeps its time. Each closing is 100 short.
      shop.add(
        closings,
        { day: new Date(date).setHours(0, 0, 0, 0), expected: 50_000, counted: 49_900 },
        date,
        dayClosingId(date),
      )
    }
  },
}
