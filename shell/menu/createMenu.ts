import type { FeatureSwitches } from '../../core/account/FeatureSwitches.ts'
import type { BusinessType } from '../../core/kinds.ts'
import type { Command } from '../../kit/command.ts'
import { openTab } from '../../kit/shells/openTab.ts'
import type { EntryId } from './EntryId.ts'
import type { MenuPlace } from './homeTiles.ts'
import type { MenuEntry } from './MenuEntry.ts'
import { switchIdOf } from './switchIdOf.ts'

export interface Menu {
  /** The entry is built, and the account has it. */
  has(id: EntryId, switchId?: string): boolean
  /** What a press on a figure does: it leads to the entry, or nowhere when there is none. */
  opener(id: EntryId): (() => void) | undefined
  /** These entries as commands, without those that there are not. */
  commands(places: readonly Switchable[]): Command[]
}

interface Switchable extends MenuPlace {
  /** the name of its switch, where it is not that of the account's own kind */
  switchId?: string
}

/** What short and old goods lead to while they have no lists of their own: the products can be filtered by both. */
const standIns: Partial<Record<EntryId, EntryId>> = { reorder: 'products', expiry: 'products' }

/** The one way from a menu to what it opens: tiles, drawer, side menu, search and keys all ask here. */
export function createMenu(entries: readonly MenuEntry[], kind: BusinessType, features: FeatureSwitches): Menu {
  const built = new Set(entries.map((entry) => entry.id))
  const has = (id: EntryId, switchId = switchIdOf(kind, id)) =>
    built.has(id) && (switchId === undefined || features.isOn(switchId))

  const labelOf = ({ id, label, switchId = switchIdOf(kind, id) }: Switchable) => {
    const name = switchId ? features.labelFor(switchId, label) : label
    return id === 'support' && features.unreadReplies > 0 ? `${name} (${features.unreadReplies})` : name
  }
  const commandOf = (place: Switchable): Command => ({
    id: place.switchId ?? place.id,
    icon: place.icon,
    label: labelOf(place),
    isNew: place.isNew,
    open: () => openTab(place.id),
  })
  return {
    has,
    opener: (id) => {
      const place = has(id) ? id : standIns[id]
      return place && has(place) ? () => openTab(place) : undefined
    },
    commands: (places) => places.filter(({ id, switchId }) => has(id, switchId)).map(commandOf),
  }
}
