import { screenRegistry, useRegistered } from '../frame/screenRegistry.ts'
import { combinationName } from './combinationName.ts'
import { hasOpenList, isTextField } from './focus.ts'
import { shortcutLabel } from './shortcuts.ts'

type Runs = Record<string, (() => unknown) | undefined>

interface Scope {
  actions: Runs
  keys: Runs
}

const scopes = screenRegistry<Scope>()

/**
 * What the keys do while this component is on the screen in use. `actions` go by their id and whatever combination the
 * user gave them, `keys` by a fixed combination; one without a function is not available at the moment.
 *
 *     useShortcuts({ 'counter.hold': cart.length > 0 ? hold : undefined }, { keys: { Esc: clearSearch } })
 */
export function useShortcuts(
  actions: Runs,
  { keys = {}, enabled = true }: { keys?: Runs; enabled?: boolean } = {},
): void {
  useRegistered(scopes, { actions, keys }, { enabled })
}

/** Runs what the pressed keys are bound to on the screen in use; false when that is nothing. */
export function dispatchShortcut(event: KeyboardEvent): boolean {
  const combination = combinationName(event)
  if (!combination || types(event) || (hasOpenList() && !/^(Ctrl|Alt|F\d)/.test(combination))) return false
  for (const { actions, keys } of scopes.innermostFirst()) {
    const run = keys[combination] ?? findAction(actions, combination)
    if (!run) continue
    // a held key runs its action once, but never falls through to the browser
    if (!event.repeat) run()
    return true
  }
  return false
}

function findAction(actions: Runs, combination: string): Runs[string] {
  return Object.entries(actions).find(([id, run]) => run && shortcutLabel(id) === combination)?.[1]
}

/** Characters that are being typed or scanned into a field are no shortcuts. */
function types(event: KeyboardEvent): boolean {
  const held = (event.ctrlKey || event.altKey || event.metaKey) && !event.getModifierState('AltGraph')
  return event.key.length === 1 && !held && isTextField(document.activeElement)
}
