import { changeDoc, createDoc, removeDoc } from '#core/database/documents/familyDocs.ts'
import type { DataMap } from '#core/database/field.ts'
import { refuse } from '#core/database/refusal.ts'
import type { Tx } from '#core/database/Tx.ts'
import { roundMoney } from '#core/formats/rounding.ts'

/** Sizes, quantities and rates as they are shown: at most two decimals. */
export const shortNumberText = (value: number): string => String(roundMoney(value))

export const deletedMeanwhile = 'Ye record ab list mein nahi. Shayad doosre device par delete ho gaya.'

/** Writes of the records that have no rules beyond those of their forms: rates, materials, staff, expenses. */
export const recordOperations = {
  writes: {
    addRecord: (tx: Tx, family: string, uid: string, values: DataMap) =>
      createDoc(tx, tx.families.named(family), values, uid).uid,
    changeRecord: (tx: Tx, family: string, uid: string, values: DataMap) =>
      changeDoc(tx, tx.families.named(family), uid, values)?.uid ?? refuse(deletedMeanwhile),
    deleteRecord(tx: Tx, family: string, uid: string): void {
      removeDoc(tx, tx.families.named(family), uid)
    },
  },
}
