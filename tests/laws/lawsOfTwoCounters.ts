import { expect, vi } from 'vitest'
import { busyDay } from './laws.ts'
import { allows, lowest, type Shop, sleep, wait } from './openShop.ts'

type Law = (first: Shop, second: Shop, meet: () => Promise<void>) => Promise<void>

// What holds when two counters work without having heard of each other: the line is down, or it is the same second.

/** Each is prepared at one counter. What is given back can then be done at any. */
const onlyOnce: Record<string, (shop: Shop) => Promise<(shop: Shop) => Promise<unknown>>> = {
  'a bill taken back': async (shop) => {
    const bill = await shop.sell(5, 'udhaar')
    return ({ takeBack }) => takeBack(bill)
  },
  'a bill cancelled': async (shop) => {
    const bill = await shop.sell(5, 'udhaar')
    return ({ cancel }) => cancel(bill)
  },
  'a paid bill cancelled': async (shop) => {
    const bill = await shop.sell(5, 'cash')
    return ({ cancel }) => cancel(bill)
  },
  'a payment deleted': async (shop) => {
    const payment = await shop.receive(5_000, 'cash')
    return ({ deletePayment }) => deletePayment(payment)
  },
  'an installment deleted': async (shop) => {
    const installment = await shop.payInstallment(await shop.sellOnPlan(5, 2_000), 1_000)
    return ({ deleteInstallment }) => deleteInstallment(installment)
  },
  'a purchase deleted': async (shop) => {
    const purchase = await shop.buy(10, 0)
    return ({ deletePurchase }) => deletePurchase(purchase)
  },
  'expired goods thrown away': async () => (shop) => shop.throwExpired(),
  'a quotation made a bill': async (shop) => {
    const quotation = await shop.quote(5)
    return ({ sellQuoted }) => sellQuoted(quotation)
  },
  'a shelf counted': async () => (shop) => shop.count(90),
}

/** What another counter does to a bill while this one takes the money for it. There is a second bill. */
const whilePaid: Record<string, (shop: Shop, bill: string, other: string) => Promise<unknown>> = {
  cancelled: ({ cancel }, bill) => cancel(bill),
  merged: ({ merge }, bill, other) => merge(bill, other),
  split: ({ split }, bill) => split(bill, 2),
}

export const lawsOfTwoCounters: Record<string, Law> = {
  'what two counters sell is added up': async (first, second, meet) => {
    await first.sell(5, 'udhaar')
    await second.sell(3, 'udhaar')
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 92, owes: 8_000, sale: 8_000, profit: 3_200 })
  },
  'what two counters pay a supplier is added up': async (first, second, meet) => {
    await first.buy(10, 0)
    await meet()
    await first.paySupplier(1_000, 'cash')
    await second.paySupplier(2_000, 'cash')
    await meet()
    for (const shop of [first, second]) shop.says({ owed: 3_000 })
  },
  'a day that both counters close leaves what was counted for the morning': async (first, second, meet) => {
    await first.sell(5, 'cash')
    await meet()
    for (const shop of [first, second]) await shop.closeDay(4_900)
    await meet()
    sleep()
    for (const shop of [first, second]) shop.says({ drawer: 4_900 })
  },
  'what the other counter took and spent is in the evening’s count, and no second time when it is heard of': async (
    first,
    second,
    meet,
  ) => {
    await first.sell(5, 'cash')
    await meet()
    await second.sell(3, 'cash')
    await second.spend(300)
    await first.closeDay(7_700)
    const yesterday = sleep()
    await meet()
    for (const shop of [first, second]) {
      shop.says({ drawer: 7_700 })
      shop.says({ difference: 0 }, yesterday)
    }
  },
  'a bill corrected here while it is paid there is both': async (first, second, meet) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.correct(bill, 3, 1_000)
    await second.receive(3_000, 'cash')
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 97, owes: 0, drawer: 3_000, sale: 3_000, profit: 1_200 })
  },
  'a corrected bill leaves the same figures where that is heard of piece by piece': async (first, second, meet) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.correct(bill, 3, 1_000)
    const corrected = first.figures()
    await meet()
    for (const shop of [first, second]) shop.says(corrected)
  },
  'a bill corrected at both counters is one or the other': async (first, second, meet) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.correct(bill, 3, 1_000)
    await second.correct(bill, 4, 1_000)
    const [three, four] = [first.figures(), second.figures()]
    await meet()
    const once = lowest(first.figures().sale) === 3_000 ? three : four
    for (const shop of [first, second]) shop.says(once)
  },
  'a part of a bill taken back here while it is paid there is both': async (first, second, meet) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.takeBackPart(bill, 2)
    await second.receive(3_000, 'cash')
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 97, owes: 0, drawer: 3_000, sale: 3_000, profit: 1_200 })
  },
  'a purchase corrected here while it is paid there is both': async (first, second, meet) => {
    const purchase = await first.buy(10, 0)
    await meet()
    await first.correctPurchase(purchase, 500)
    await second.paySupplier(5_000, 'cash')
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 110, owed: 0 })
  },
  'a new price counts for what is sold after it is known': async (first, second, meet) => {
    await first.setPrice(1_200)
    await second.sell(5, 'cash')
    await meet()
    await second.sell(1, 'cash')
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 94, sale: 6_200, profit: 2_600 })
  },
  'a customer whom both counters enter owes what both gave him': async (first, second, meet) => {
    await first.sellToBilal(5)
    await second.sellToBilal(3)
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 92, receivable: 8_000, sale: 8_000 })
  },
  'a customer whom both counters enter has one khata': async (first, second, meet) => {
    await first.sellToBilal(5)
    await second.sellToBilal(3)
    await meet()
    expect(await first.sellToBilal(1)).toBe(9_000)
  },
  'a bill to which this counter adds while that one is paid asks for the rest': async (first, second, meet) => {
    const bill = await first.serve(3)
    await meet()
    await first.correct(bill, 5, 1_000)
    await second.pay(bill, 'cash')
    await meet()
    for (const shop of [first, second]) {
      // what nobody has paid for is no sale yet
      shop.says({ stock: 95, sale: 3_000, profit: 1_200 })
      shop.asks(bill, 2_000)
    }
  },
  'what was done since a backup is still there when it is restored': async (first, second, meet) => {
    await busyDay(first)
    const file = await first.backUp()
    await busyDay(first)
    await busyDay(second)
    await meet()
    const before = second.figures()
    await first.restore(file)
    await meet()
    for (const shop of [first, second]) shop.says(before)
  },
  ...Object.fromEntries(
    Object.entries(whilePaid).flatMap(([name, deed]) =>
      [true, false].map((isFirst): [string, Law] => [
        `a bill that is paid here and ${name} there${isFirst ? '' : ', which is heard of first,'} has each dish once`,
        async (first, second, meet) => {
          const [bill, other] = [await first.serve(5), await first.serve(3)]
          await meet()
          const [payer, ...others] = isFirst ? [first, second] : [second, first]
          await payer.pay(bill, 'cash')
          await deed(others[0], bill, other)
          await meet()
          // who cancels a bill does not know that it was paid; else the first press counts
          const isPaid = isFirst || name === 'cancelled'
          for (const shop of [first, second])
            shop.says(isPaid ? { open: 3_000, sale: 5_000 } : { open: 8_000, sale: 0 })
        },
      ]),
    ),
  ),
  'a bill that is split and merged again is whole, though others hear of it step by step': async (
    first,
    second,
    meet,
  ) => {
    const bill = await first.serve(5)
    const part = await first.split(bill, 2)
    await meet()
    await first.merge(part, bill)
    await meet()
    for (const shop of [first, second]) shop.says({ open: 5_000 })
  },
  'a bill that is merged into one here and into another there is on one of them': async (first, second, meet) => {
    const [bill, other, third] = [await first.serve(5), await first.serve(3), await first.serve(2)]
    await meet()
    await first.merge(bill, other)
    await second.merge(bill, third)
    await meet()
    for (const shop of [first, second]) shop.says({ open: 10_000 })
  },
  'what was paid back here is in the books, though the date of the journey was changed there': async (
    first,
    second,
    meet,
  ) => {
    const bill = await first.sell(5, 'cash')
    await meet()
    await first.takeBack(bill)
    await second.changeDate(bill)
    await meet()
    for (const shop of [first, second]) shop.says({ owes: 0, drawer: 0, sale: 0, profit: 0 })
  },
  'a shelf is as it was counted, though the other counter had sold from it': async (first, second, meet) => {
    await second.sell(5, 'cash')
    await first.count(95)
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 95 })
  },
  'a shelf is as the last counter has counted it, though its clock is behind': async (first, second, meet) => {
    await first.count(90)
    await first.sell(5, 'cash')
    await second.count(85)
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 85 })
  },
  'what the other counter sells once the time was set back leaves a shelf that was counted before': async (
    first,
    second,
    meet,
  ) => {
    await first.count(90)
    await meet()
    vi.setSystemTime(Date.now() - 3 * 3_600_000)
    await second.sell(5, 'cash')
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 85 })
  },
  'what the other counter sells after the count leaves the shelf': async (first, second, meet) => {
    await first.count(98)
    await second.sell(5, 'cash')
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 93 })
  },
  'a shelf is as it was counted, though the other counter had deleted a purchase': async (first, second, meet) => {
    const purchase = await first.buy(10, 0)
    await meet()
    await first.deletePurchase(purchase)
    wait()
    await second.count(109)
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 109, owed: 0 })
  },
  'a bill taken back at one counter and cancelled at the other counts once': async (first, second, meet) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.takeBack(bill)
    await second.cancel(bill)
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 100, owes: 0, sale: 0, profit: 0 })
  },
  ...Object.fromEntries(
    [true, false].map((isFirst): [string, Law] => [
      `a bill taken back here while it is corrected there${isFirst ? '' : ', which is heard of first,'} is one or the other`,
      async (first, second, meet) => {
        const bill = await first.sell(5, 'udhaar')
        await meet()
        const [taker, corrector] = isFirst ? [first, second] : [second, first]
        await taker.takeBack(bill)
        await corrector.correct(bill, 5, 900)
        await meet()
        const isCorrected = lowest(first.figures().sale) > 0
        const once = isCorrected
          ? { stock: 95, owes: 4_500, sale: 4_500, profit: 1_500 }
          : { stock: 100, owes: 0, sale: 0, profit: 0 }
        for (const shop of [first, second]) shop.says(once)
      },
    ]),
  ),
  'a part of a bill taken back at one counter and the bill cancelled at the other is one or the other': async (
    first,
    second,
    meet,
  ) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.takeBackPart(bill, 2)
    const once = first.figures()
    await second.cancel(bill)
    await meet()
    for (const shop of [first, second]) shop.says(once)
  },
  'a bill that comes back whole at one counter, and piece by piece at the other, comes back once': async (
    first,
    second,
    meet,
  ) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.takeBack(bill)
    await second.takeBackPart(await second.takeBackPart(bill, 2), 3)
    await meet()
    for (const shop of [first, second]) shop.says({ stock: 100, owes: 0, sale: 0, profit: 0 })
  },
  'what a customer pays while the other counter deletes his bill stays his': async (first, second, meet) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.remove(bill)
    await second.receive(5_000, 'cash')
    await meet()
    for (const shop of [first, second]) shop.says({ owes: -5_000, drawer: 5_000 })
  },
  'what a customer pays while the other counter gives his bill to Sana stays his': async (first, second, meet) => {
    const bill = await first.sell(5, 'udhaar')
    await meet()
    await first.receive(2_000, 'cash')
    await second.giveToSana(bill)
    await meet()
    for (const shop of [first, second]) shop.says({ owes: -2_000, receivable: 5_000, drawer: 2_000 })
  },
  'udhaar given to a customer whom the other counter deletes is still somewhere': async (first, second, meet) => {
    await allows(first.deleteAli())
    await second.sell(5, 'udhaar')
    await meet()
    for (const shop of [first, second]) shop.says({ receivable: 5_000 })
  },
  'a payment deleted here while its customer is deleted there is still owed': async (first, second, meet) => {
    await first.sell(5, 'udhaar')
    const payment = await first.receive(5_000, 'cash')
    await meet()
    await first.deletePayment(payment)
    await allows(second.deleteAli())
    await meet()
    for (const shop of [first, second]) shop.says({ receivable: 5_000 })
  },
  ...Object.fromEntries(
    Object.entries(onlyOnce).map(([name, prepare]): [string, Law] => [
      `${name} at two counters counts once`,
      async (first, second, meet) => {
        const deed = await prepare(first)
        await meet()
        await deed(first)
        const once = first.figures()
        await deed(second)
        await meet()
        for (const shop of [first, second]) shop.says(once)
      },
    ]),
  ),
}
