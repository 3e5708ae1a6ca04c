import type { Tx } from '../Tx.ts'
import { deleteDoc, upsertDoc, writeDocs } from './documents.ts'
import { joinTills, takePlace } from './numberMark.ts'

const storedDoc = (tx: Tx, collection: string, uid: string) => tx.getDoc(collection, uid)

export const documentOperations = {
  writes: { deleteDoc, upsertDoc, writeDocs },
  reads: { storedDoc },
  internal: { joinTills, takePlace },
}
