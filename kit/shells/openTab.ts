import { screenRegistry } from '../frame/screenRegistry.ts'

/** A page of an edition: its menu key, and what it is to show there. */
export interface Place {
  key: string
  /** a part of the page, and the record it opens with */
  sub?: string
  id?: string
}

/** The shells on the screen; there is one while an edition is open. */
export const shells = screenRegistry<(place: Place) => void>()

/** Leads to a page of the open edition, from anywhere. Pages lying over the menu's page are closed first. */
export function openTab(key: string, sub?: string, id?: string): void {
  shells.innermostFirst()[0]?.({ key, sub, id })
}
