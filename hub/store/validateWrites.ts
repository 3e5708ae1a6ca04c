import { isCollection, isDocumentId } from '#core/database/documents/collections.ts'
import { isMap } from '#core/database/field.ts'
import { ApiError } from '#core/sync/client/ApiError.ts'
import { asMarks } from '#core/sync/marks.ts'
import { maxCommitWrites, type SyncWrite } from '#core/sync/protocol.ts'

/** Merging is slow for huge objects. The largest records have under a hundred fields. */
const maxFields = 10_000

export const badRequest = (message: string) => new ApiError(400, 'bad_request', message)

const isKeyList = (keys: unknown) => Array.isArray(keys) && keys.every((key) => typeof key === 'string')

/** What a device sent as a batch; the first write that is wrong refuses all of it. */
export function validateWrites(writes: unknown): SyncWrite[] {
  if (!Array.isArray(writes) || writes.length > maxCommitWrites) throw badRequest('Invalid writes.')
  writes.forEach((write, number) => {
    const wellFormed =
      isMap(write) &&
      isCollection(write.col) &&
      isDocumentId(write.id) &&
      isMap(write.set ?? {}) &&
      isMap(write.inc ?? {}) &&
      isMap(write.marks ?? {}) &&
      isMap(write.base ?? {}) &&
      isKeyList(write.unset ?? []) &&
      isKeyList(write.changed ?? []) &&
      isKeyList([write.by ?? '', write.deed ?? '']) &&
      [write.age, write.counted, write.series].every((number = 0) => Number.isFinite(number)) &&
      [write.items, write.onlyFrom].every((lists = {}) => isMap(lists) && Object.values(lists).every(isKeyList))
    if (!wellFormed) throw badRequest(`Invalid write #${number}.`)
    const { totals, edits } = asMarks(write.marks)
    if (
      [write.set, write.inc, totals, edits, write.base].flatMap((fields) => Object.keys(fields ?? {})).length >
      maxFields
    )
      throw badRequest(`Too many fields in write #${number}.`)
    for (const [field, amount] of Object.entries(write.inc ?? {}))
      if (!field || !Number.isFinite(amount)) throw badRequest(`Invalid increment in write #${number}.`)
  })
  return writes
}
