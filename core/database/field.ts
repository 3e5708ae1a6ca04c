/** Reads one value of a row or document. A missing or invalid value gives the field's default. */
export interface Field<T> {
  /** the column's declaration, for fields that can stand in a table */
  readonly sql?: string
  read(value: unknown): T
}

export type Fields = Record<string, Field<unknown>>
export type ValuesOf<F extends Fields> = { -readonly [K in keyof F]: F[K] extends Field<infer T> ? T : never }

export const text = (fallback = ''): Field<string> => ({
  sql: `TEXT NOT NULL DEFAULT '${fallback}'`,
  read: (value) => (typeof value === 'string' ? value : fallback),
})

/** A whole number; a fraction is cut toward zero. Also times, in milliseconds. */
export const integer = (fallback = 0): Field<number> => ({
  sql: `INTEGER NOT NULL DEFAULT ${fallback}`,
  read: (value) => (typeof value === 'number' && Number.isFinite(value) ? Math.trunc(value) || 0 : fallback),
})

export const decimal = (fallback = 0): Field<number> => ({
  sql: `REAL NOT NULL DEFAULT ${fallback}`,
  read: (value) => (typeof value === 'number' && !Number.isNaN(value) ? value : fallback),
})

/** A number that older entries and other devices may also have stored as text. */
export const looseDecimal = (fallback = 0): Field<number> => ({
  read: (value) => {
    const number = typeof value === 'string' && value.trim() !== '' ? Number(value) : value
    return typeof number === 'number' && Number.isFinite(number) ? number : fallback
  },
})

/** A whole number that may have been stored as text. */
export const looseInteger = (fallback = 0): Field<number> => {
  const number = looseDecimal(fallback)
  return { read: (value) => Math.trunc(number.read(value)) || 0 }
}

/** The number on a paper: a whole one, or 124.2 with the mark of the device that gave it out. */
export const paperNumber = (): Field<number> => {
  const number = looseDecimal()
  return { read: (value) => Math.trunc(Math.round(number.read(value) * 1000) / 10) / 100 || 0 }
}

/** A text that may have been stored as a number; an empty one reads as the default. */
export const looseText = (fallback = ''): Field<string> => ({
  read: (value) =>
    (typeof value === 'string' && value !== '') || typeof value === 'number' ? String(value) : fallback,
})

export const flag = (fallback = false): Field<boolean> => ({
  sql: `INTEGER NOT NULL DEFAULT ${fallback ? 1 : 0}`,
  read: (value) => {
    if (typeof value === 'boolean') return value
    return typeof value === 'number' ? value !== 0 : fallback
  },
})

/** Only a stored true or false counts; a number or a text reads as the default. */
export const strictFlag = (fallback = false): Field<boolean> => ({
  read: (value) => (typeof value === 'boolean' ? value : fallback),
})

/** A default only for a key that was never stored: a text that the user has emptied stays empty. */
export const whenMissing = <T>(fallback: T, field: Field<T>): Field<T> => ({
  read: (value) => (value === undefined ? fallback : field.read(value)),
})

/** A number held between two limits. */
export const within = (least: number, most: number, field: Field<number>): Field<number> => ({
  read: (value) => Math.min(Math.max(field.read(value), least), most),
})

/** One of a closed set of texts; anything else reads as the first. */
export const oneOf = <const T extends string>(...values: readonly [T, ...T[]]): Field<T> => ({
  read: (value) => values.find((known) => known === value) ?? values[0],
})

/** A value that may be absent. */
export const optional = <T>(field: Field<T>): Field<T | undefined> => ({
  read: (value) => (value === undefined || value === null ? undefined : field.read(value)),
})

/** A nested object. */
export const shape = <F extends Fields>(fields: F): Field<ValuesOf<F>> => ({
  read: (value) => readFields(fields, asMap(value)),
})

/** A list; of objects it keeps only the entries that are objects. */
export const list = <T>(entry: Field<T> | Fields): Field<T[]> => {
  const isField = typeof (entry as Field<T>).read === 'function'
  const field = isField ? (entry as Field<T>) : (shape(entry as Fields) as Field<T>)
  const readEntry = (item: unknown) => field.read(item)
  return { read: (value) => (isField && Array.isArray(value) ? value : mapsIn(value)).map(readEntry) }
}

/** A list of objects with these fields. */
export const listOf = <F extends Fields>(fields: F): Field<ValuesOf<F>[]> => list<ValuesOf<F>>(fields)

/** A list that several people edit: `withIds` gives each line an id, so that all of them keep their changes. */
export const listWithIds = <F extends Fields>(fields: F): Field<(ValuesOf<F> & { id?: string })[]> =>
  listOf({ ...fields, id: optional(looseText()) }) as Field<never>

/** An object with any keys, such as quantities by location. */
export const mapOf = <T>(entry: Field<T>): Field<Record<string, T>> => ({
  read: (value) => Object.fromEntries(Object.entries(asMap(value)).map(([key, item]) => [key, entry.read(item)])),
})

export type DataMap = Record<string, unknown>

export const isMap = (value: unknown): value is DataMap =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

export const asMap = (value: unknown): DataMap => (isMap(value) ? value : {})

/** The entries of a list that are objects. Nearly always that is all of them, and then nothing is copied. */
export function mapsIn(value: unknown): readonly DataMap[] {
  if (!Array.isArray(value)) return []
  return value.every(isMap) ? value : value.filter(isMap)
}

/** A stored JSON object; empty when the text is damaged or holds something else. */
export function parseMap(text: unknown): DataMap {
  // A setting that was never stored is asked for at every change, and an exception is slow.
  if (!text) return {}
  try {
    return asMap(JSON.parse(String(text)))
  } catch {
    return {}
  }
}

export function readFields<F extends Fields>(fields: F, map: DataMap): ValuesOf<F> {
  let read = readers.get(fields)
  if (!read) {
    read = fieldsReader(fields)
    readers.set(fields, read)
  }
  return read(map) as ValuesOf<F>
}

const readers = new WeakMap<Fields, (map: DataMap) => unknown>()

/** Reads many records with the same fields. Each has room for the `added` keys, which the caller fills. */
export function fieldsReader<F extends Fields>(fields: F, added: string[] = []): (map: DataMap) => ValuesOf<F> {
  const [names, types] = [Object.keys(fields), Object.values(fields)]
  const blank = blankRecord([...names, ...added])
  return (map) => {
    const values = { ...blank }
    for (let at = 0; at < names.length; at++) values[names[at]] = types[at].read(map[names[at]])
    return values as ValuesOf<F>
  }
}

/**
 * An object with these keys, to be copied and filled. The engine keeps parsed objects and their copies compact, while one
 * that gets many keys one by one becomes a hash table of twice the size.
 */
export const blankRecord = (names: readonly string[]): DataMap =>
  JSON.parse(`{${names.map((name) => `${JSON.stringify(name)}:null`).join()}}`)
