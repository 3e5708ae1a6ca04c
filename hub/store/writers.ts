import { asMap, parseMap } from '#core/database/field.ts'
import { type Edits, laterEdits } from '#core/sync/marks.ts'

/*
 * A device numbers its changes. Those that go by way of a Main device can reach the internet server after newer ones
 * that went there directly, so the store notes with each document who wrote what, and a late change undoes nothing.
 */

/** One outbox row of a device. */
export interface DeviceChange {
  /** the beginning of the device's id */
  device: string
  number: number
}

export interface Writers {
  /** by device: its last change that wrote or removed the whole document */
  whole: Record<string, number>
  /** by `device/key`: its last edit of that key */
  keys: Record<string, number>
  /** the device that removed the document or took the bill back, while that is so */
  removedBy?: string
  /** The document came as a copy, with an edit or an upload. The write that created it may still be on its way. */
  awaitsCreation?: true
}

export const noWriters = (): Writers => ({ whole: {}, keys: {} })

export function parseWriters(text: string): Writers {
  if (!text) return noWriters()
  const { whole, keys, removedBy, awaitsCreation } = parseMap(text)
  return { whole: asMap(whole), keys: asMap(keys), removedBy, awaitsCreation } as Writers
}

export const writersText = (writers: Writers): string =>
  writers.removedBy || writers.awaitsCreation || Object.keys({ ...writers.whole, ...writers.keys }).length > 0
    ? JSON.stringify(writers)
    : ''

/** A document that came with an upload has no writer yet. */
export const isCopy = (writers: Writers): boolean =>
  writers.awaitsCreation === true || Object.keys(writers.whole).length === 0

/** Undefined for the batches of an upload. */
export function changeOfDevice(opKey: string): DeviceChange | undefined {
  const [, device, number] = /^op:([^:/]{1,6})[^:]*:(\d+):/.exec(opKey) ?? []
  return device ? { device, number: Number(number) } : undefined
}

/** The key of a `device/key`. */
export const keyOf = (entry: string): string => entry.slice(entry.indexOf('/') + 1)

/** Whether the same device has since written or removed the whole document. */
export const isLate = (writers: Writers, change?: DeviceChange): boolean =>
  change !== undefined && change.number < (writers.whole[change.device] ?? 0)

/** A record is removed: what its editors had changed before their last edit of it would bring it back. */
export function endEdits({ whole, keys }: Writers): void {
  for (const [entry, number] of Object.entries(keys)) {
    const device = entry.slice(0, entry.indexOf('/'))
    whole[device] = Math.max(whole[device] ?? 0, number)
  }
}

/** What an upload brings has its writers, too: an earlier change of theirs may still be on its way. */
export function noteBrought(writers: Writers, { removed, ...fields }: Edits): void {
  if (removed) {
    const [, remover, last] = removed
    writers.awaitsCreation = isCopy(writers) || undefined
    endEdits(writers)
    writers.keys = {}
    if (last) writers.whole[remover] = Math.max(writers.whole[remover] ?? 0, last)
  }
  for (const [name, [, device, number]] of Object.entries(laterEdits(fields, removed ? { removed } : {})))
    if (number) writers.keys[`${device}/${name}`] = number
}

/** The keys that have been edited since this change was made. */
export function newerKeys(writers: Writers, change: DeviceChange | undefined, isCreation = false): Set<string> {
  if (!change) return new Set()
  const followsCopy = isCreation && isCopy(writers)
  const isNewer = ([entry, number]: [string, number]) =>
    followsCopy || (entry.startsWith(`${change.device}/`) && number > change.number)
  const entries = Object.entries(writers.keys).filter(isNewer)
  return new Set(entries.map(([entry]) => keyOf(entry)))
}
