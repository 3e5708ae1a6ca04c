import { type ShortcutMenu, shortcutMenu } from '../../../kit/keyboard/shortcuts.ts'

/** What a key can do at the counter, and its key unless the user changes it. */
const usualKeys = {
  search: 'F2',
  party: 'F3',
  rate: 'F4',
  formula: 'F4',
  barcode: 'Alt+B',
  hold: 'F6',
  held: 'F7',
  disc: 'F8',
  save: 'F9',
  udhaar: 'F10',
  given: 'F12',
  delivery: 'Alt+K',
  site: 'Alt+G',
  salesman: 'Alt+S',
  qty: 'Alt+Q',
  unit: 'Alt+U',
  wa: 'Alt+W',
  quote: 'Alt+A',
  clear: 'Alt+X',
}

export type CounterAction = keyof typeof usualKeys

export interface CounterKeys {
  menu: ShortcutMenu
  ids: Partial<Record<CounterAction, string>>
}

/** The shortcuts of a kind's counter: for each action that it has, the id under which its key is stored and its label. */
export function counterKeys(subtitle: string, actions: Partial<Record<CounterAction, [id: string, label: string]>>) {
  const rows = Object.entries(actions) as [CounterAction, [string, string]][]
  const declared = Object.fromEntries(rows.map(([action, [id, label]]) => [id, [label, usualKeys[action]] as const]))
  const ids = Object.fromEntries(rows.map(([action, [id]]) => [action, id]))
  return { menu: shortcutMenu('Nayi Sale', subtitle, declared), ids } satisfies CounterKeys
}
