import { useEffect, useRef } from 'react'
import { type Fields, listOf, looseInteger, looseText, type ValuesOf } from '#core/database/field.ts'
import { formatDate } from '#core/formats/dates.ts'
import { dotted, errorText } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { useShop } from '#core/shop/useShop.ts'
import { RemoveButton } from '#kit/buttons/RemoveButton.tsx'
import { ListRow } from '#kit/data/ListRow.tsx'
import { VirtualList } from '#kit/data/VirtualList.tsx'
import { shortDate } from '#kit/formats/dateText.ts'
import { notice } from '#kit/overlays/notice.ts'
import { openSheet } from '#kit/overlays/openSheet.tsx'
import type { SharedValue } from '#kit/sharedValue.ts'
import { spacedKeys } from '#kit/shortcuts/ShortcutKeyChip.tsx'
import { EmptyState } from '#kit/surfaces/EmptyState.tsx'
import { Money } from '#kit/typography/Money.tsx'
import { Pill } from '#kit/typography/Pill.tsx'
import { Text } from '#kit/typography/Text.tsx'
import { TwoLineText } from '#kit/typography/TwoLineText.tsx'

// Bills put aside at a counter. They stay on this device, as JSON in one preference; each kind stores its own keys.

const mostHeld = 20
const commonFields = { id: looseText(), at: looseInteger() }

type Held<F extends Fields> = ValuesOf<F> & ValuesOf<typeof commonFields>

/** Where a kind keeps its held bills, and how it reads one. */
interface HeldStore<F extends Fields> {
  shop: ShopController
  key: string
  fields: F
}

/** Oldest first. A damaged text reads as none. */
export function heldBills<F extends Fields>({ shop, key, fields }: HeldStore<F>): Held<F>[] {
  try {
    return listOf({ ...fields, ...commonFields }).read(JSON.parse(shop.prefs.text(key))) as Held<F>[]
  } catch {
    return []
  }
}

export function useHeldBills<F extends Fields>(store: HeldStore<F>): Held<F>[] {
  useShop(({ prefs }) => prefs.text(store.key))
  return heldBills(store)
}

/** Takes one bill out, puts another aside, or both. False when it could not be stored; the user has been told. */
async function exchange<F extends Fields>(store: HeldStore<F>, taken?: string, added?: ValuesOf<F>): Promise<boolean> {
  const held = heldBills(store)
  const kept: object[] = held.filter(({ id }) => id !== taken)
  if (added && kept.length >= mostHeld) return refused(`Zyada se zyada ${mostHeld} bill ruk sakte hain`)
  const at = Math.max(Date.now(), ...held.map((bill) => bill.at + 1))
  if (added) kept.push({ id: `h${at * 1000}`, at, ...added })
  try {
    await store.shop.prefs.set({ [store.key]: JSON.stringify(kept) })
    return true
  } catch (error) {
    return refused(`Save nahi hua: ${errorText(error)}`)
  }
}

function refused(reason: string): false {
  notice(reason, true)
  return false
}

/** How a held bill is listed: whom it is for, the names of its goods, and its total. */
type Describe<F extends Fields> = (bill: Held<F>) => {
  title: string
  lineCount: number
  /** what the lines are called; "items" unless given */
  noun?: string
  names: string[]
  total: number
}

/** A counter's cart, and how its kind puts it aside. */
export interface HeldCarts<F extends Fields, Cart> extends HeldStore<F> {
  cart: SharedValue<Cart>
  /** readies the counter for the next customer */
  empty: () => void
  toHeld: (cart: Cart) => ValuesOf<F>
  /** leaves out what has been deleted meanwhile */
  toCart: (held: ValuesOf<F>) => Cart
  describe: Describe<F>
  nothingToHold: string
  linesDropped: (count: number) => string
}

interface AnyCart {
  lines: readonly unknown[]
}

/** Nothing for an empty cart. */
const atCounter = <F extends Fields, Cart extends AnyCart>({ cart, toHeld }: HeldCarts<F, Cart>) =>
  cart.get().lines.length > 0 ? toHeld(cart.get()) : undefined

/** `reopenKey` is the key that lists the held bills. */
export async function holdCart<F extends Fields, Cart extends AnyCart>(
  carts: HeldCarts<F, Cart>,
  reopenKey: string,
): Promise<void> {
  const held = atCounter(carts)
  if (!held) return notice(carts.nothingToHold)
  // Emptied first, so that a double press holds one bill.
  const before = carts.cart.get()
  carts.empty()
  if (await exchange(carts, undefined, held))
    notice(`Bill ruk gaya${reopenKey && ` — ${spacedKeys(reopenKey)} se wapas kholein`}`)
  else carts.cart.set(before)
}

/** Lets the user choose a held bill and brings it to the counter. The bill that was there is held in its place. */
export async function reopenHeldCart<F extends Fields, Cart extends AnyCart>(carts: HeldCarts<F, Cart>): Promise<void> {
  if (heldBills(carts).length === 0) return notice('Koi ruka bill nahi')
  const chosen = await openSheet<Held<F>>({
    title: 'Ruke hue bills',
    icon: 'hold',
    width: 560,
    content: (close) => <HeldList store={carts} describe={carts.describe} onPick={close} />,
  })
  if (!chosen || !(await exchange(carts, chosen.id, atCounter(carts)))) return
  const cart = carts.toCart(chosen)
  carts.cart.set(cart)
  const dropped = carts.describe(chosen).lineCount - cart.lines.length
  if (dropped > 0) notice(carts.linesDropped(dropped), true)
}

interface ListProps<F extends Fields> {
  store: HeldStore<F>
  describe: Describe<F>
  onPick: (bill: Held<F>) => void
}

function HeldList<F extends Fields>({ store, describe, onPick }: ListProps<F>) {
  const bills = useHeldBills(store)
  const list = useRef<HTMLDivElement>(null)
  // Enter takes the first bill, the arrows lead to the others.
  useEffect(() => {
    const frame = requestAnimationFrame(() => list.current?.querySelector('li')?.focus())
    return () => cancelAnimationFrame(frame)
  }, [])
  if (bills.length === 0) return <EmptyState icon="hold" title="Koi ruka bill nahi" />
  return (
    <div ref={list}>
      <VirtualList label="Ruke hue bills" rows={bills} rowKey={({ id }) => id} rowHeight={56} onOpen={onPick}>
        {(bill, place) => {
          const { title, lineCount, noun = 'items', names, total } = describe(bill)
          const goods = names.slice(0, 2).join(', ') + (names.length > 2 ? '...' : '')
          const time = `${shortDate(bill.at)}, ${formatDate(bill.at, 'h:mm a')}`
          return (
            <ListRow height={56}>
              <Pill tone="kind">{place < 9 ? place + 1 : '•'}</Pill>
              <TwoLineText title={title} sub={dotted(`${lineCount} ${noun}`, time, goods)} />
              <Text size="lineTotal">
                <Money amount={total} />
              </Text>
              <RemoveButton label="Bill hata dein" onPress={() => exchange(store, bill.id)} />
            </ListRow>
          )
        }}
      </VirtualList>
    </div>
  )
}
