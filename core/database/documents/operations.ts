import { deleteDoc, upsertDoc, writeDocs } from './documents.ts'

export const documentOperations = {
  writes: { deleteDoc, upsertDoc, writeDocs },
}
