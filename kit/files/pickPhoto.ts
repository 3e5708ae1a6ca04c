import { notice } from '../overlays/notice.ts'
import { pickFile } from './pickFile.ts'
import { type JpegLimits, scaledJpeg } from './scaledJpeg.ts'

interface PickedPhoto {
  /** a JPEG as "data:image/jpeg;base64," text */
  url: string
  bytes: number
}

interface Limits extends JpegLimits {
  camera?: boolean
  /** what the user is told when it cannot be read */
  problem?: (error: unknown) => string
}

let reading: Promise<unknown> | undefined

/** Ends when a picked picture has been handed over; a form that is saved before that waits for it. */
export const photoBeingRead = (): Promise<unknown> | undefined => reading

/** The same for a page, whose save knows only what the page was drawn with. */
export const photoDrawn = (): Promise<unknown> | undefined =>
  reading?.then(() => new Promise((drawn) => setTimeout(drawn)))

/** Lets the user choose or take a picture and makes it small enough to keep; nothing when there is none. */
export async function pickPhoto({ camera, problem, ...limits }: Limits): Promise<PickedPhoto | undefined> {
  const file = await pickFile('image/*', { camera })
  if (!file) return undefined
  const handedOver = Promise.withResolvers<void>()
  reading = handedOver.promise
  try {
    return await scalePhoto(file, limits)
  } catch (error) {
    notice(problem?.(error) ?? 'Ye photo nahi chal saki', true)
    return undefined
  } finally {
    reading = undefined
    // the caller gets the picture first
    setTimeout(handedOver.resolve)
  }
}

export async function scalePhoto(file: Blob, limits: JpegLimits): Promise<PickedPhoto> {
  const picture = await createImageBitmap(file)
  const jpeg = await scaledJpeg(picture, limits).finally(() => picture.close())
  return { url: await dataUrl(jpeg), bytes: jpeg.size }
}

export function dataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(blob)
  })
}
