import { present } from '#core/formats/present.ts'
import { isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import type { Doubt } from '#kit/overlays/doubted.tsx'

interface Sold {
  name: string
  total: number
  cost: number
  /** the rate was typed or quoted for this bill, and not taken from the list */
  isTyped?: boolean
}

/** No bargain ends there: a digit is missing. */
const isFarBelowCost = ({ total, cost }: Sold) => isDue(cost / 2 - total)

/** Below cost on purpose: asked once, until the program starts again. Who agreed to a small loss is asked about a large one. */
const soldAtLoss = new Set<string>()
const lossKey = (sold: Sold) => `${isFarBelowCost(sold)} ${sold.name}`

/**
 * Goods that a bill would give away, or sell below cost. Most often a rate was forgotten or mistyped. One that was bargained
 * down to a little below cost is meant, as is a typed 0. Who may not see costs must not learn them here: without `knowsCost`,
 * give the usual price as the cost.
 */
export function rateDoubts(sold: readonly Sold[], knowsCost = true, field?: string): Doubt[] {
  const goods = sold.filter((line) => !line.isTyped || (line.total > 0 && isFarBelowCost(line)))
  const free = goods.filter(({ total }) => total <= 0)
  const atLoss = goods.filter(
    (line) => line.total > 0 && isDue(line.cost - line.total) && !soldAtLoss.has(lossKey(line)),
  )
  const lossOn = ({ name, total, cost }: Sold) =>
    `${name}: ${money(total)} (${knowsCost ? 'khareed' : 'aam rate'} ${money(cost)})`
  return present(
    free.length > 0 && {
      title: 'Rate nahi likha!',
      text: `${listed(free.map(({ name }) => name))}\n\nIn ka rate 0 hai, yani muft jayenge. Rate likhna ho to Cancel karein, rate likhein aur item dobara add karein.`,
      yes: 'Haan, muft dein',
      field,
    },
    atLoss.length > 0 && {
      title: knowsCost ? belowCost : 'Rate bohat kam hai!',
      text: `${listed(atLoss.map(lossOn))}\n\n${knowsCost ? 'Nuqsan hoga. ' : ''}Phir bhi bechein?`,
      yes: 'Haan, bechein',
      field,
      agreed: () => {
        for (const line of atLoss) soldAtLoss.add(lossKey(line))
      },
    },
  )
}

const belowCost = 'Khareed se kam qeemat!'

/** The line about goods that sell below their cost; none when they do not. */
export const lossLine = (name: string, price: number, cost: number): string[] =>
  price < cost ? [`${name}: ${money(price)} (khareed ${money(cost)})`] : []

/** A bill of phones or laptops loses money, each of which has its own cost; the lines say on what. */
export const billAtLoss = (lines: readonly string[]): Doubt | false =>
  lines.length > 0 && {
    title: belowCost,
    text: `${lines.join('\n')}\n\nNuqsan hoga. Phir bhi bill banayein?`,
    yes: 'Haan, banayein',
  }

interface Repriced {
  name: string
  unit: string
  /** what one unit sells for, and what it would from now on */
  before: number
  now: number
}

/** New sale rates of many times the old ones: a digit too many, or the rate of a whole carton. */
export function farAbove(goods: readonly Repriced[], field: string): Doubt | false {
  const rows = goods
    .filter(({ before, now }) => before > 0 && now >= 3 * before)
    .map(({ name, unit, before, now }) => `${name}: ${money(before)} se ${money(now)} / ${unit}`)
  return (
    rows.length > 0 && {
      title: 'Sale rate bohat zyada hai',
      text: `${listed(rows)}\n\nYe aik ki rate hai, poore carton ki nahi.`,
      yes: 'Haan, yahi rate',
      field,
    }
  )
}

/** A discount leaves nothing of the goods to pay. Most often it was meant for others, which have left the bill. */
export const allDiscounted = (subtotal: number, discount: number): Doubt | false =>
  isDue(subtotal) &&
  !isDue(subtotal - discount) && {
    title: 'Discount poore bill ka hai!',
    text: `Maal ${money(subtotal)} ka hai aur discount ${money(discount)}: sab muft jayega. Ghalat ho to Cancel karein aur discount theek karein.`,
    yes: 'Haan, muft dein',
  }

function listed(rows: readonly string[]): string {
  const shown = rows.slice(0, 5).map((row) => `• ${row}`)
  return [...shown, ...(rows.length > shown.length ? [`... aur ${rows.length - shown.length}`] : [])].join('\n')
}
