import type { LoggerMessage } from 'tesseract.js'

/**
 * Reads the English text in a picture. Engine and language come from the program itself and are loaded when they are
 * first needed; `progress` hears what is going on ("recognizing text") and how far it is, from 0 to 1.
 */
export async function recognizeText(
  picture: Blob,
  progress: (status: string, part: number) => void = () => undefined,
): Promise<string> {
  const { startRecognition } = await import('./startRecognition.ts')
  const engine = await startRecognition(({ status, progress: part }: LoggerMessage) => progress(status, part))
  try {
    const { data } = await engine.recognize(picture)
    return data.text
  } finally {
    // it holds as much memory as all the rest of the page
    await engine.terminate()
  }
}
