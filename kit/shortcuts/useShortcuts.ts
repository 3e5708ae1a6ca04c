import { screenRegistry, useRegistered } from '../frame/screenRegistry.ts'
import { handOverTyped, hasOpenList, isTextField } from '../keyboard/focus.ts'
import { combinationName, holdsShortcutKey } from './combinationName.ts'
import { type ShortcutMenu, shortcutLabel } from './shortcuts.ts'

type Run = (() => unknown) | undefined

/** Finds what a combination does on one screen. */
const scopes = screenRegistry<(combination: string) => Run>()

/**
 * What the keys do while this component is on the active screen. `actions` go by their id and whatever combination the
 * user gave them, `keys` by a fixed combination; one without a function is not available at the moment.
 *
 *     useShortcuts(counterShortcuts, { 'counter.hold': isEmpty ? undefined : hold }, { keys: { Esc: clearSearch } })
 */
export function useShortcuts<Id extends string>(
  menu: ShortcutMenu<Id>,
  actions: Partial<Record<NoInfer<Id>, Run>>,
  { keys = {}, enabled = true }: { keys?: Record<string, Run>; enabled?: boolean } = {},
): void {
  const find = (combination: string) => {
    const action = menu.actions.find(({ id }) => actions[id] && shortcutLabel(menu, id) === combination)
    return keys[combination] ?? (action && actions[action.id])
  }
  useRegistered(scopes, find, { enabled })
}

/** Keys that the user cannot change, by their combination. */
export function useFixedKeys(keys: Record<string, Run>, enabled = true): void {
  useRegistered(scopes, (combination) => keys[combination], { enabled })
}

const boundTo = (combination: string): Run => {
  for (const find of scopes.innermostFirst()) {
    const run = find(combination)
    if (run) return run
  }
  return undefined
}

/** Runs what the pressed keys are bound to on the active screen, with all that is typed there; false when that is nothing. */
export function dispatchShortcut(event: KeyboardEvent): boolean {
  const combination = combinationName(event)
  if (!combination || types(event) || (hasOpenList() && !/^(Ctrl|Alt|F\d)/.test(combination))) return false
  if (!boundTo(combination)) return false
  // a held key runs its action once, but never falls through to the browser
  if (event.repeat) return true
  handOverTyped()
  boundTo(combination)?.()
  return true
}

/** Characters that are being typed or scanned into a field are no shortcuts. */
const types = (event: KeyboardEvent): boolean =>
  event.key.length === 1 && !holdsShortcutKey(event) && isTextField(document.activeElement)
