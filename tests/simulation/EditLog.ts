import { isDeepStrictEqual } from 'node:util'
import { countCorrections } from '#core/products/stock/stockCount.ts'
import { syncedRecords } from '#core/sync/syncedRecords.ts'
import { type Content, contentOfDevice } from './compare.ts'
import type { Device } from './Device.ts'

const isSum = (name: string) => Object.values(syncedRecords).some((records) => records.sums.includes(name))

/** Figures are added up, and times of writing are given anew on the way. */
const isEdited = (name: string) => !['updatedAt', 'deleted'].includes(name) && !isSum(name)

/** With the time of writing: a record that was saved as it was is sent all the same. */
const written = (text: string | undefined) =>
  text && JSON.stringify(JSON.parse(text, (name, value) => (isSum(name) ? undefined : value)))

/** A document that only says that it is deleted is gone elsewhere. */
const editedFields = (text = '{"deleted":true}') =>
  text.includes('"deleted":true')
    ? 'gone'
    : JSON.stringify(JSON.parse(text, (name, value) => (isEdited(name) ? value : undefined)))

/** Whether it says all that was entered. It may say more: fields that others have set are kept. */
function saysSo(now: string, entered: string): boolean {
  if (now === entered || now === 'gone' || entered === 'gone') return now === entered
  const fields = JSON.parse(now)
  return Object.entries(JSON.parse(entered)).every(([name, value]) => isDeepStrictEqual(fields[name], value))
}

/** Two people who count one shelf, or a device that takes the place of another one: there the program itself corrects. */
const isMended = (key: string) =>
  [`offers/${countCorrections.prefix}`, 'profile/till_'].some((start) => key.startsWith(start))
const isMasterData = (key: string) => /^(products\/|customers\/|suppliers\/|offers\/(offer|pk_|px_|cx_))/.test(key)
const staysDeleted = (key: string) => /^(offers\/(rp|sp|pb)_|imei\/|repairs\/)/.test(key)

/** What each record was made to say, as long as only one device ever changed it: then that has to stay. */
export class EditLog {
  private readonly last = new Map<string, { device: Device; text: string }>()
  private readonly contested = new Set<string>()
  /** nobody can say any more whose edit was the last */
  isVague = false

  note<T>(device: Device, press: () => T): T {
    const before = contentOfDevice(device)
    const result = press()
    const after = contentOfDevice(device)
    for (const key of new Set([...before.keys(), ...after.keys()])) {
      if (isMended(key) || written(before.get(key)) === written(after.get(key))) continue
      const earlier = this.last.get(key)
      if (earlier && earlier.device !== device) this.contested.add(key)
      this.last.set(key, { device, text: editedFields(after.get(key)) })
    }
    return result
  }

  findLostEdits(content: Content): string[] {
    if (this.isVague) return []
    return [...this.last].flatMap(([key, { text }]) => {
      const now = editedFields(content.get(key))
      return this.contested.has(key) || saysSo(now, text) ? [] : [`Edit lost: ${key}\n    ${text}\n    ${now}`]
    })
  }

  /** A restored backup brings back its names and rates, and what was deleted. All other entries stay as they are. */
  adopt(device: Device): void {
    for (const [key, text] of contentOfDevice(device)) {
      const wasDeleted = this.last.get(key)?.text === 'gone' && !this.contested.has(key)
      if (!isMasterData(key) && !(wasDeleted && !staysDeleted(key))) continue
      this.last.set(key, { device, text: editedFields(text) })
      this.contested.delete(key)
    }
  }
}
