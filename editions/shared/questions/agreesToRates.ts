import { isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'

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
 * Asks about goods that the bill would give away, or sell below cost. Most often a rate was forgotten or mistyped. One that
 * was bargained down to a little below cost is meant, as is a typed 0, and needs no question. Who may not see costs must not
 * learn them here: without `knowsCost`, give the usual price as the cost.
 */
export async function agreesToRates(sold: readonly Sold[], knowsCost = true): Promise<boolean> {
  const goods = sold.filter((line) => !line.isTyped || (line.total > 0 && isFarBelowCost(line)))
  const free = goods.filter(({ total }) => total <= 0)
  const agreesToFree =
    free.length === 0 ||
    (await confirm({
      title: 'Rate nahi likha!',
      text: `${listed(free)}\n\nIn ka rate 0 hai, yani muft jayenge. Rate likhna ho to Cancel karein, rate likhein aur item dobara add karein.`,
      yes: 'Haan, muft dein',
      danger: true,
    }))
  if (!agreesToFree) return false
  const atLoss = goods.filter(
    (line) => line.total > 0 && isDue(line.cost - line.total) && !soldAtLoss.has(lossKey(line)),
  )
  if (atLoss.length === 0) return true
  const agrees = await confirm({
    title: knowsCost ? 'Khareed se kam rate!' : 'Rate bohat kam hai!',
    text: `${listed(atLoss)}\n\n${knowsCost ? 'In par nuqsan hoga. ' : ''}Rate ghalat ho to Cancel karein aur theek karein.`,
    yes: 'Haan, bech dein',
    danger: true,
  })
  if (agrees) for (const line of atLoss) soldAtLoss.add(lossKey(line))
  return agrees
}

/** Asks about a discount that leaves nothing of the goods to pay. Most often it was meant for others, which have left the bill. */
export const agreesToDiscount = async (subtotal: number, discount: number): Promise<boolean> =>
  !isDue(subtotal) ||
  isDue(subtotal - discount) ||
  confirm({
    title: 'Discount poore bill ka hai!',
    text: `Maal ${money(subtotal)} ka hai aur discount ${money(discount)}: sab muft jayega. Ghalat ho to Cancel karein aur discount theek karein.`,
    yes: 'Haan, muft dein',
    danger: true,
  })

function listed(goods: readonly Sold[]): string {
  const rows = goods.slice(0, 5).map(({ name }) => `• ${name}`)
  return [...rows, ...(goods.length > rows.length ? [`... aur ${goods.length - rows.length}`] : [])].join('\n')
}
