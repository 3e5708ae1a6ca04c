import { confirm } from '#kit/overlays/confirm.tsx'

/** Asks about goods without a rate, which the bill would give away. Most often somebody forgot to enter it. */
export async function agreesToFreeGoods(names: readonly string[]): Promise<boolean> {
  if (names.length === 0) return true
  const rows = names.slice(0, 5).map((name) => `• ${name}`)
  const more = names.length > rows.length ? [`... aur ${names.length - rows.length}`] : []
  return confirm({
    title: 'Rate nahi likha!',
    text: `${[...rows, ...more].join('\n')}\n\nIn ka rate 0 hai, yani muft jayenge. Rate likhna ho to Cancel karein, rate likhein aur item dobara add karein.`,
    yes: 'Haan, muft dein',
    danger: true,
  })
}
