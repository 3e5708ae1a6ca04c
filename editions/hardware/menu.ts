import { menuEntries } from '../../shell/menu/MenuEntry.ts'
import { booksEntries } from '../books/menu.ts'

export const entries = menuEntries({
  ...booksEntries,
  items: { ...booksEntries.items, icon: 'bricks' },
  cust: { ...booksEntries.cust, icon: 'thekedar', label: 'Thekedar / Udhaar' },
  rate: { icon: 'rate_board', label: 'Aaj ka Rate' },
  shade: { icon: 'paint_shade', label: 'Paint Shade' },
  exp: { icon: 'expense', label: 'Kharche' },
  close: { icon: 'closing', label: 'Day Closing' },
  calc: { icon: 'calculator', label: 'Maal Calculator' },
})
