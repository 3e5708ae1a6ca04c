/*
 * Hands the hardware store to the shared trade alerts, naming a delivery by its site, or by its
 * address without one.
 */
import type { KindAlerts } from '#editions/shared/shell/alerts.ts'
import { booksStore } from '#editions/shopTemplate/BooksStore.ts'
import { tradeAlerts } from '#editions/shopTemplate/dashboard/tradeAlerts.ts'
import { hardware } from '../kind.ts'

export const hardwareAlerts: KindAlerts = (shop) =>
  tradeAlerts(booksStore(shop, hardware), 'thekedar', {
    title: 'delivery chal rahi hain',
    name: ({ site, address }) => site || address,
  })
