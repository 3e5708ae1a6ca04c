import { menuEntries } from '../../shell/menu/MenuEntry.ts'
import { booksEntries } from '../books/menu.ts'

export const entries = menuEntries({
  ...booksEntries,
  items: { ...booksEntries.items, icon: 'parts', label: 'Parts / Stock' },
  fit: { icon: 'autoparts', label: 'Gari se Part' },
  cust: { ...booksEntries.cust, icon: 'mistri', label: 'Mechanic / Khata' },
  del: { ...booksEntries.del, label: 'Dealer Orders' },
  ret: { ...booksEntries.ret, label: 'Return / Claim' },
})
