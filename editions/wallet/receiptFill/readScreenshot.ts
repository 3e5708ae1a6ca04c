import { recognizeText } from '#documents/recognition/recognizeText.ts'

const [widest, highest] = [2200, 4000]

/** The text in a screenshot. `progress` hears what is going on and how far it is. */
export async function readScreenshot(
  picture: Blob,
  progress?: (status: string, part: number) => void,
): Promise<string> {
  const bitmap = await createImageBitmap(picture)
  const scale = Math.min(1, widest / bitmap.width, highest / bitmap.height)
  const canvas = new OffscreenCanvas(Math.ceil(bitmap.width * scale), Math.ceil(bitmap.height * scale))
  const context = canvas.getContext('2d')!
  // The recognition is trained on dark letters on a light background.
  context.filter = isDark(bitmap) ? 'grayscale(1) invert(1)' : 'grayscale(1)'
  context.drawImage(bitmap, 0, 0, canvas.width, canvas.height)
  bitmap.close()
  return (await recognizeText(await canvas.convertToBlob(), progress)).trim()
}

function isDark(bitmap: ImageBitmap): boolean {
  const side = 16
  const context = new OffscreenCanvas(side, side).getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, side, side)
  context.drawImage(bitmap, 0, 0, side, side)
  const { data } = context.getImageData(0, 0, side, side)
  const light = data.reduce((sum, value, index) => (index % 4 === 3 ? sum : sum + value), 0)
  return light / (side * side * 3) < 128
}
