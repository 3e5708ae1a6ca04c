import { isDue } from '#core/formats/tolerances.ts'
import { money } from '#kit/formats/money.ts'
import { confirm } from '#kit/overlays/confirm.tsx'

/** A line of a bill at the rates that its goods have in the list. */
interface Sold {
  name: string
  total: number
  cost: number
}

/** Below cost on purpose: asked once, until the program starts again. */
const soldAtLoss = new Set<string>()

/** Asks about goods that the bill would give away, or sell below cost. Most often a rate was forgotten or mistyped. */
export async function agreesToRates(goods: readonly Sold[]): Promise<boolean> {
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
  const atLoss = goods.filter(({ name, total, cost }) => total > 0 && isDue(cost - total) && !soldAtLoss.has(name))
  if (atLoss.length === 0) return true
  const agrees = await confirm({
    title: 'Khareed se kam rate!',
    text: `${listed(atLoss)}\n\nIn par nuqsan hoga. Rate ghalat ho to Cancel karein aur theek karein.`,
    yes: 'Haan, bech dein',
    danger: true,
  })
  if (agrees) for (const { name } of atLoss) soldAtLoss.add(name)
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
