import { scaledJpeg } from '#kit/files/scaledJpeg.ts'

const mostBytes = 153_600

/** The longer side in pixels and the JPEG quality, from the best down. The last is taken whatever its size. */
const steps = [
  [1000, 70],
  [900, 60],
  [800, 55],
  [640, 50],
  [640, 40],
]

/** A JPEG that is small enough to be synced; nothing when the file is no picture. */
export async function compressProofPhoto(file: Blob): Promise<Blob | undefined> {
  const picture = await createImageBitmap(file).catch(() => undefined)
  if (!picture) return undefined
  let jpeg: Blob | undefined
  for (const [side, quality] of steps) {
    jpeg = await scaledJpeg(picture, { side, quality })
    if (jpeg.size <= mostBytes) break
  }
  picture.close()
  return jpeg
}
