import { useEffect, useInsertionEffect, useState } from 'react'
import { type DataMap, looseText, mapsIn, readFields } from '#core/database/field.ts'
import { accountOf } from '#core/sales/held/holdAndResume.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { inform } from '#kit/overlays/notice.ts'
import type { PageForm } from '#kit/shapes/usePageForm.ts'
import type { PrintKhata } from '../khata/PrintKhata.ts'
import { orders } from '../orders/order.ts'
import { methodField } from '../payments/payment.ts'
import { type EditorStart, type OrderDraft, startDraft, typedOrder } from './orderDraft.ts'

const key = 'xk_open_cart_v1'
const advanceFields = { advance: looseText(), method: methodField, ref: looseText() }

/** Who types on writes no more often than this, in milliseconds. */
const pause = 300

/** The orders that were opened since the program started. */
const opened = new Set<string>()

/** A damaged text reads as none. */
function storedDrafts(shop: ShopController): (DataMap & { uid: string })[] {
  try {
    return mapsIn(JSON.parse(shop.prefs.text(key, '[]'))).map((draft) => ({ ...draft, uid: String(draft.uid) }))
  } catch {
    return []
  }
}

/**
 * A new order outlives a closed window and a power cut, until it is saved or given up: the next blank editor goes on with it.
 * Answers the key under which it is saved.
 */
export function useOpenOrder(khata: PrintKhata, form: PageForm<OrderDraft>, start: EditorStart): string {
  const { shop, settings } = khata
  const isBlank = !start.order && !start.cust && !start.lines
  const [left] = useState(() =>
    isBlank
      ? storedDrafts(shop).find(
          ({ uid, account }) => account === accountOf(shop) && !opened.has(uid) && !khata.get(orders, uid),
        )
      : undefined,
  )
  const [uid] = useState(() => left?.uid ?? orders.newId())
  const keep = (draft?: OrderDraft) => {
    const others = storedDrafts(shop).filter((stored) => stored.uid !== uid)
    const drafts = draft
      ? [...others, { ...draft, ...typedOrder(draft, settings.taxPct), rows: undefined, uid, account: accountOf(shop) }]
      : others
    const text = drafts.length > 0 ? JSON.stringify(drafts) : undefined
    if (text !== shop.prefs.get(key)) void shop.prefs.set({ [key]: text })
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each editor
  useEffect(() => {
    if (start.order) return
    // this begins again when a page that lay over the editor is closed
    const isBack = left && !opened.has(uid)
    opened.add(uid)
    if (isBack) {
      const order = orders.read({ collection: orders.collection, uid, updatedAt: 0, data: left })
      form.set({ ...startDraft({ order }, settings), date: 0, ...readFields(advanceFields, left) })
      inform('Pichla adhoora order wapas khul gaya.')
    }
  }, [])
  // Not while another page only lies over the editor.
  // biome-ignore lint/correctness/useExhaustiveDependencies: once for each editor
  useInsertionEffect(() => (start.order ? undefined : () => keep()), [])
  // biome-ignore lint/correctness/useExhaustiveDependencies: with each change of what is typed
  useEffect(() => {
    if (start.order || form.changed.length === 0) return undefined
    const timer = setTimeout(() => keep(form.values), pause)
    return () => clearTimeout(timer)
  }, [form.values])
  return uid
}
