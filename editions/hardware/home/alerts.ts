import { booksStore } from '../../books/BooksStore.ts'
import { tradeAlerts } from '../../books/dashboard/tradeAlerts.ts'
import type { KindAlerts } from '../../shared/shell/alerts.ts'
import { hardware } from '../kind.ts'

export const hardwareAlerts: KindAlerts = (shop) =>
  tradeAlerts(booksStore(shop, hardware), 'thekedar', {
    title: 'delivery chal rahi hain',
    name: ({ site, address }) => site || address,
  })
