import { joinInOrder } from '#core/formats/texts.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import type { Alert } from '#kit/menus/openAlerts.tsx'
import type { EntryProps, MenuEntry } from '#shell/menu/MenuEntry.ts'

/** Something the shop should look at, and the entry that deals with it. */
export interface KindAlert extends Omit<Alert, 'target'>, EntryProps {
  entry: MenuEntry
}

/** A kind's alerts in their order. One that does not apply may stand in the list as `false`. */
export type KindAlerts = (shop: ShopController) => readonly (KindAlert | false | undefined)[]

interface CountedAlert<Row> extends Omit<KindAlert, 'title' | 'detail'> {
  /** follows the number: "parts kam reh gaye" */
  title: string
  name: (row: Row) => string
  /** how many of the rows are named */
  named?: number
}

/** The alert "4 parts kam reh gaye" with the first names under it; none without rows. */
export function countedAlert<Row>(rows: readonly Row[], counted: CountedAlert<Row>): KindAlert | undefined {
  if (rows.length === 0) return undefined
  const { title, name, named = 3, ...alert } = counted
  return { ...alert, title: `${rows.length} ${title}`, detail: joinInOrder(rows.slice(0, named).map(name), ', ') }
}
