import type { Edition } from '../../shell/Edition.ts'
import { customers } from './khata/customer.ts'

export const printShop: Edition = {
  home: async () => (await import('./InkvoraHome.tsx')).InkvoraHome,
  suggestions: (shop) => (asked) =>
    asked.size === 0 || asked.has('party') || asked.has('doc')
      ? shop.docs
          .of(customers)
          .rows.map(({ name, phone }) => ({ text: name, detail: phone, tag: 'Customer', icon: 'customers' }))
      : [],
}
