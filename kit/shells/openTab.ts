import { screenRegistry } from '../frame/screenRegistry.ts'

/** A page of an edition: its menu key, and what it is to show there. */
export interface Place {
  key: string
  /** a part of the page, and the record it opens with */
  sub?: string
  id?: string
}

/** What a shell tells `openTab` about its pages. */
export interface Shell {
  /** the feature switch */
  isOn(key: string): boolean
  /** rights and PIN, in kinds that have them */
  mayOpen?(place: Place): boolean | Promise<boolean>
  show(place: Place): unknown
  /** says that the tool is switched off */
  showOff(place: Place): unknown
}

/** The shells on the screen; there is one while an edition is open. */
export const shells = screenRegistry<Shell>()

/**
 * The one way to a page of the open edition: menus, tiles, alerts, search hits, keys and buttons all end here.
 * Pages lying over the menu's page are closed first.
 */
export function openTab(key: string, sub?: string, id?: string): void {
  const [shell] = shells.innermostFirst()
  if (shell) void enter(shell, { key, sub, id })
}

/** Asks the same as `openTab`, for a key's screen that is to open over the page in use. */
export function openTabAs(key: string, show: () => unknown): void {
  const [shell] = shells.innermostFirst()
  if (shell) void enter(shell, { key }, show)
}

async function enter(shell: Shell, place: Place, show = () => shell.show(place)): Promise<void> {
  if (!shell.isOn(place.key)) await shell.showOff(place)
  else if (!shell.mayOpen || (await shell.mayOpen(place))) await show()
}
