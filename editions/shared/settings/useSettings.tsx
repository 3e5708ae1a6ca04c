import type { Doc, DocFamily } from '#core/database/documents/docFamily.ts'
import { withNewer } from '#core/database/documents/savedMeanwhile.ts'
import { accepted, refusalOf } from '#core/database/refusal.ts'
import { useShop, useShopController } from '#core/shop/useShop.ts'
import type { Choice } from '#kit/buttons/Chips.tsx'
import { NumberField } from '#kit/fields/NumberField.tsx'
import { TextField } from '#kit/fields/TextField.tsx'
import { typedNumber } from '#kit/formats/typedNumber.ts'
import type { IconKey } from '#kit/icons/IconKey.ts'
import { chooseOption } from '#kit/overlays/chooseOption.tsx'
import { openForm } from '#kit/overlays/openForm.tsx'
import { SettingsRow, SwitchRow } from '#shell/settings/SettingsRow.tsx'
import { commaList, settingsOf, updateSettings } from './settingsDocument.ts'

/** A kind's settings for a screen, which draws again when they change. */
export const useSettings = <V,>(family: DocFamily<V>): Doc<V> => useShop((shop) => settingsOf(shop, family))

/** Stores some keys and answers as a write does. */
type SaveSettings<V> = (values: Partial<V>) => Promise<unknown>

type KeysOf<V, T> = { [K in keyof V]: V[K] extends T ? K : never }[keyof V]

interface Row {
  icon: IconKey
  title: string
  detail?: string
  /** the setting in a word, at the end of the row */
  value?: string
}

/** A field of the dialog that edits settings. */
export interface SettingField<V> {
  key: KeysOf<V, string | number | string[]>
  label: string
  help?: string
  lines?: number
  /** of a number: what is taken. From 0 up unless given */
  least?: number
  most?: number
}

type OneField<V> = Partial<Omit<SettingField<V>, 'key'>>

/**
 * Rows of a settings page, each bound to a key: `rows.toggle('godam', { icon, title })`. A kind whose settings only the
 * owner may change hands in its own operation as `save`.
 */
export function useSettingRows<V>(family: DocFamily<V>, ownSave?: SaveSettings<V>) {
  const shop = useShopController()
  const settings = useSettings(family)
  const save = ownSave ?? ((values: Partial<V>) => updateSettings(shop, family, values))
  const saveOne = async (key: keyof V, value: unknown) => accepted(await save({ [key]: value } as Partial<V>))
  const edit = (title: string, fields: readonly SettingField<V>[]) =>
    editSettings<V>({ title, fields, settings, save, now: () => settingsOf(shop, family) })
  return {
    settings,
    save,
    toggle: (key: KeysOf<V, boolean>, row: Row) => (
      <SwitchRow {...row} on={settings[key] as boolean} onChange={(on) => saveOne(key, on)} />
    ),
    /** a text, a number, or a list that is typed with commas */
    field: (key: SettingField<V>['key'], row: Row, field?: OneField<V>) => (
      <SettingsRow {...row} onOpen={() => edit(row.title, [{ key, label: row.title, ...field }])} />
    ),
    /** several of them in one dialog */
    fields: (row: Row, fields: readonly SettingField<V>[]) => (
      <SettingsRow {...row} onOpen={() => edit(row.title, fields)} />
    ),
    choice: <K extends keyof V>(key: K, row: Row, choices: readonly Choice<V[K]>[], question = row.title) => (
      <SettingsRow
        value={choices.find(({ value }) => value === settings[key])?.label}
        {...row}
        onOpen={async () => {
          const options = choices.map(({ label, icon }, at) => ({ key: String(at), label, icon }))
          const chosen = await chooseOption({ title: question, icon: row.icon, options })
          if (chosen) await saveOne(key, choices[Number(chosen)].value)
        }}
      />
    ),
  }
}

export type SettingRows<V> = ReturnType<typeof useSettingRows<V>>

interface SettingsForm<V> {
  title: string
  fields: readonly SettingField<V>[]
  /** what the fields begin with; the type of each value decides how it is typed */
  settings: V
  save: SaveSettings<V>
  /** the settings when it is saved: what others have added to a list meanwhile stays */
  now?: () => V
}

/** A dialog for some settings. It stores only those that the user changed. */
export async function editSettings<V>({ title, fields, settings, save, now }: SettingsForm<V>): Promise<void> {
  const start = Object.fromEntries(fields.map(({ key }) => [key, [settings[key]].flat().join(', ')]))
  await openForm<Record<string, string>>({
    title,
    width: fields.length > 1 ? 520 : 440,
    values: start,
    fields: ({ values, set }) =>
      fields.map(({ key, label, help, lines }) => {
        const name = String(key)
        const Field = typeof settings[key] === 'number' ? NumberField : TextField
        const look = { label, help, hideLabel: label === title, ...(lines && { lines }) }
        return <Field key={name} {...look} value={values[name]} onChange={(text) => set({ [name]: text })} />
      }),
    save: async (values) => {
      const changes: Record<string, unknown> = {}
      for (const field of fields) {
        const name = String(field.key)
        if (values[name] === start[name]) continue
        const [typed, before] = [typedSetting(values[name], settings[field.key]), settings[field.key] as unknown]
        changes[name] = now && Array.isArray(typed) ? withNewer(typed, before, now()[field.key] as unknown) : typed
        const problem = typeof settings[field.key] === 'number' && rangeProblem(field, typedNumber(values[name]))
        if (problem) return problem
      }
      return Object.keys(changes).length > 0 ? refusalOf(await save(changes as Partial<V>)) : undefined
    },
  })
}

function typedSetting(text: string, before: unknown): unknown {
  if (typeof before === 'number') return typedNumber(text)
  return Array.isArray(before) ? commaList(text) : text.trim()
}

function rangeProblem<V>({ label, least = 0, most }: SettingField<V>, number: number | undefined): string | undefined {
  if (number !== undefined && number >= least && number <= (most ?? number)) return undefined
  return most === undefined ? `${label}: kam se kam ${least} likhein` : `${label}: ${least} se ${most} tak likhein`
}
