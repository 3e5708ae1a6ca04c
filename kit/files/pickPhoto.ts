import { notice } from '../overlays/notice.ts'
import { pickFile } from './pickFile.ts'

export interface PickedPhoto {
  /** a JPEG as "data:image/jpeg;base64," text */
  url: string
  bytes: number
}

interface Limits {
  /** of the longer side in pixels; smaller pictures keep their size */
  side: number
  /** from 1 to 100 */
  quality: number
  camera?: boolean
  /** what the user is told when it cannot be read */
  problem?: (error: unknown) => string
}

/** Lets the user choose or take a picture and makes it small enough to keep; nothing when there is none. */
export async function pickPhoto({ camera, problem, ...limits }: Limits): Promise<PickedPhoto | undefined> {
  const file = await pickFile('image/*', { camera })
  if (!file) return undefined
  try {
    return await scalePhoto(file, limits)
  } catch (error) {
    notice(problem?.(error) ?? 'Ye photo nahi chal saki', true)
    return undefined
  }
}

export async function scalePhoto(
  file: Blob,
  { side, quality }: Pick<Limits, 'side' | 'quality'>,
): Promise<PickedPhoto> {
  const picture = await createImageBitmap(file)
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
  picture.close()
  const jpeg = await canvas.convertToBlob({ type: 'image/jpeg', quality: quality / 100 })
  return { url: await dataUrl(jpeg), bytes: jpeg.size }
}

function dataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
