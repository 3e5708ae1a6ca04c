import { serveWork } from '#documents/background/serveWork.ts'
import { compressProofPhoto } from './compressProofPhoto.ts'

// No bytes mean that the file is no picture.
serveWork<Blob>(async (file) => (await compressProofPhoto(file))?.arrayBuffer() ?? new ArrayBuffer(0))
