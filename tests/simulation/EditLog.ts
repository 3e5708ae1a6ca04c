import { isDeepStrictEqual } from 'node:util'
import { syncedRecords } from '#core/sync/syncedRecords.ts'
import { type Content, contentOfDevice } from './compare.ts'
import type { Device } from './Device.ts'
import type { OncePress } from './ledger.ts'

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
function saysSo(now: string, entered: string, isJudged: (name: string) => boolean): boolean {
  if (now === entered || now === 'gone' || entered === 'gone') return now === entered
  const fields = JSON.parse(now)
  return Object.entries(JSON.parse(entered)).every(
    ([name, value]) => isJudged(name) || isDeepStrictEqual(fields[name], value),
  )
}

/** Where a device takes the place of another one the program itself corrects. */
const isMended = (key: string) => key.startsWith('profile/till_')
const isMasterData = (key: string) => /^(products\/|customers\/|suppliers\/|offers\/(offer|pk_|px_|cx_))/.test(key)
const staysDeleted = (key: string) => /^(expenses\/|offers\/(rp|sp|pb)_|imei\/|repairs\/)/.test(key)

/** Of such a record each field counts by itself, whoever changes the others. */
const isMerged = (key: string) => /^(products|customers|suppliers|expenses|rentals)\//.test(key)

/** What each record was made to say, as long as only one device ever changed it: then that has to stay. */
export class EditLog {
  /** by record and field: which device has changed it, and to what; undefined once a second one did */
  private readonly fields = new Map<string, { device: Device; value: unknown } | undefined>()
  /** with all presses that count once and have changed the record */
  private readonly last = new Map<string, { device: Device; text: string; presses: OncePress[] }>()
  private readonly contested = new Set<string>()
  /** nobody can say any more whose edit was the last */
  isVague = false

  /** `press` tells whether what it did counts once. */
  note(device: Device, press: () => OncePress | undefined): void {
    const before = contentOfDevice(device)
    const once = press()
    const after = contentOfDevice(device)
    for (const key of new Set([...before.keys(), ...after.keys()])) {
      if (isMended(key) || written(before.get(key)) === written(after.get(key))) continue
      if (isMerged(key)) this.noteFields(device, key, before.get(key), after.get(key))
      const earlier = this.last.get(key)
      if (earlier && earlier.device !== device) this.contested.add(key)
      const presses = [...(earlier?.presses ?? []), ...(once ? [once] : [])]
      this.last.set(key, { device, text: editedFields(after.get(key)), presses })
    }
  }

  private noteFields(device: Device, key: string, before = '{}', after = '{}'): void {
    const [old, edited] = [JSON.parse(before), JSON.parse(after)]
    for (const name of Object.keys(old).filter(isEdited)) {
      if (isDeepStrictEqual(old[name], edited[name])) continue
      const field = `${key}#${name}`
      const isFirst = !this.fields.has(field) || this.fields.get(field)?.device === device
      this.fields.set(field, isFirst && name in edited ? { device, value: edited[name] } : undefined)
    }
  }

  private findLostFields(content: Content): string[] {
    return [...this.fields].flatMap(([field, edit]) => {
      const [key, name] = field.split('#')
      const text = content.get(key)
      const now = text && JSON.parse(text)[name]
      return !edit || text === undefined || isDeepStrictEqual(now, edit.value)
        ? []
        : [`Edit lost: ${field} is ${now}, not ${edit.value}`]
    })
  }

  findLostEdits(content: Content, wasLeftOut: (press: OncePress) => boolean): string[] {
    if (this.isVague) return []
    const lostFields = this.findLostFields(content)
    if (lostFields.length > 0) return lostFields
    return [...this.last].flatMap(([key, { text, presses }]) => {
      if (presses.some(wasLeftOut)) return []
      const now = editedFields(content.get(key))
      // whoever owes something comes back
      const isBack = text === 'gone' && /^(customers|suppliers)\//.test(key)
      // What the device had of a field that was edited before may have been an older version.
      const isJudged = (name: string) => this.fields.has(`${key}#${name}`)
      return this.contested.has(key) || isBack || saysSo(now, text, isJudged)
        ? []
        : [`Edit lost: ${key}\n    ${text}\n    ${now}`]
    })
  }

  /** A restored backup brings back its names and rates, and what was deleted. All other entries stay as they are. */
  adopt(device: Device): void {
    this.fields.clear()
    for (const [key, text] of contentOfDevice(device)) {
      const wasDeleted = this.last.get(key)?.text === 'gone' && !this.contested.has(key)
      if (!isMasterData(key) && !(wasDeleted && !staysDeleted(key))) continue
      this.last.set(key, { device, text: editedFields(text), presses: [] })
      this.contested.delete(key)
    }
  }
}
