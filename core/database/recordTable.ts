import { urduLetters } from '../formats/texts.ts'
import { asMap, type DataMap, type Field, type Fields, integer, readFields, type ValuesOf } from './field.ts'

/** What `nameKey` gives, of a column or a parameter. It takes up to eight blanks for one, also those that a paste brings. */
export const nameKeySql = (name: string): string =>
  [...urduLetters].reduce(
    (sql, [letter, own]) => `REPLACE(${sql}, char(${letter.charCodeAt(0)}), '${own}')`,
    `LOWER(REPLACE(REPLACE(REPLACE(TRIM(REPLACE(${name}, char(160), ' ')), '  ', ' '), '  ', ' '), '  ', ' '))`,
  )

export type SqlValue = string | number | null

/** The names by which the outbox and the sync engine call the records that travel. */
export type EntityType = 'product' | 'customer' | 'supplier' | 'expense' | 'rental' | 'sale'

/**
 * A table whose rows are records. The one field list gives the columns, the reader, the writer and the type;
 * `id` comes first in each and is given by the database.
 */
export interface RecordTable<R extends { id: number } = { id: number }> {
  readonly name: string
  readonly columns: readonly string[]
  /** the columns that the page reads */
  readonly listedColumns: readonly string[]
  readonly fields: Fields
  readonly entity?: EntityType
  /** Ids are never handed out twice: an open form may still name a row that another device has deleted. */
  readonly autoincrement: boolean
  /** whether the rows have a key that is the same on every device */
  readonly hasUid: boolean
  /** a record from a row or any other map: missing and wrong values give the defaults */
  read(map: unknown): R
  /** a new record with its defaults */
  make(values: Partial<R>): R
  /** the value of one column as SQLite stores it */
  toSql(column: string, record: R): SqlValue
}

export type RecordOf<T> = T extends RecordTable<infer R> ? R : never

interface Options {
  entity?: EntityType
  autoincrement?: boolean
  /** columns that only the database worker needs */
  unlisted?: readonly string[]
}

export function recordTable<F extends Fields>(
  name: string,
  fields: F,
  options: Options = {},
): RecordTable<{ id: number } & ValuesOf<F>> {
  type R = { id: number } & ValuesOf<F>
  const all: Fields = { id: integer(), ...fields }
  const read = (map: unknown) => readFields(all, asMap(map)) as R
  return {
    name,
    fields: all,
    columns: Object.keys(all),
    listedColumns: Object.keys(all).filter((column) => !options.unlisted?.includes(column)),
    entity: options.entity,
    autoincrement: options.autoincrement ?? false,
    hasUid: 'uid' in fields,
    read,
    make: (values) => ({ ...read({}), ...values }),
    toSql: (column, record) => toSql((record as DataMap)[column]),
  }
}

function toSql(value: unknown): SqlValue {
  if (typeof value === 'boolean') return value ? 1 : 0
  return value as SqlValue
}

/** Whether SQLite holds this field as 0 or 1 where the record has a boolean. */
export const isFlag = (field: Field<unknown>): boolean => typeof field.read(1) === 'boolean'
