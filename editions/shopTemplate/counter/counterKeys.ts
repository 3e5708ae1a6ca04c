import type { KeyHint } from '#kit/shortcuts/keyHints.ts'
import { type ShortcutMenu, shortcutMenu, useShortcutLabels } from '#kit/shortcuts/shortcuts.ts'
import { useShortcuts } from '#kit/shortcuts/useShortcuts.ts'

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

type CounterAction = keyof typeof usualKeys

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

type KeyOf = (action: CounterAction) => string

/** An action that the counter does not have at the moment is left out. */
type Actions = Partial<Record<CounterAction, () => unknown>>

/** Binds a counter's actions to their keys. */
export function useCounterKeys({ menu, ids }: CounterKeys, enabled: boolean, actionsOf: (keyOf: KeyOf) => Actions) {
  const labelOf = useShortcutLabels(menu)
  const keyOf: KeyOf = (action) => labelOf(ids[action] ?? '')
  const actions = actionsOf(keyOf)
  const byId = Object.entries(ids).map(([action, id]) => [id, actions[action as CounterAction]])
  useShortcuts(menu, Object.fromEntries(byId), { enabled })
  return { actions, keyOf }
}

/** What the counter's keys do now, but for those that are `leftOut`. */
export function counterKeyHints(
  { actions, keyOf }: { actions: Actions; keyOf: KeyOf },
  { menu, ids }: CounterKeys,
  ...leftOut: CounterAction[]
): KeyHint[] {
  const offered = (Object.keys(ids) as CounterAction[]).filter((action) => actions[action] && keyOf(action))
  const labelOf = (action: CounterAction) => menu.actions.find(({ id }) => id === ids[action])?.label ?? ''
  const hints = offered.filter((action) => !leftOut.includes(action))
  return [['↑ ↓', 'line'], ['+ −', 'miqdar'], ...hints.map((action): KeyHint => [keyOf(action), labelOf(action)])]
}
