import { drawings } from './drawings.ts'

export type PdfAnswer = { part: number } | { file: ArrayBuffer } | { error: string }

const answer = (message: PdfAnswer, handed: Transferable[] = []) => self.postMessage(message, { transfer: handed })

self.onmessage = async ({ data: { kind, content } }: MessageEvent<{ kind: keyof typeof drawings; content: never }>) => {
  try {
    const pdf = await drawings[kind](content, (part) => answer({ part }))
    const file = pdf.output('arraybuffer')
    answer({ file }, [file])
  } catch (error) {
    answer({ error: error instanceof Error ? error.message : String(error) })
  }
}
