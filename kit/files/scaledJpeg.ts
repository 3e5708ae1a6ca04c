export interface JpegLimits {
  /** of the longer side in pixels; smaller pictures keep their size */
  side: number
  /** from 1 to 100 */
  quality: number
}

/** A picture as a JPEG within the limits. Needs no page, so it also runs in a worker. */
export function scaledJpeg(picture: ImageBitmap, { side, quality }: JpegLimits): Promise<Blob> {
  const scale = Math.min(1, side / Math.max(picture.width, picture.height))
  const width = Math.max(1, Math.round(picture.width * scale))
  const height = Math.max(1, Math.round(picture.height * scale))
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  // JPEG has no transparency; without this a transparent logo would get a black background
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, width, height)
  return canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 })
}
