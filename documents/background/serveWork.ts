import { errorText } from '#core/formats/texts.ts'

export type WorkerAnswer = { part: number } | { file: ArrayBuffer } | { error: string }

const answer = (message: WorkerAnswer, handed: Transferable[] = []) => self.postMessage(message, { transfer: handed })

/** The worker's side of `runInWorker`: makes one file of what it is given. */
export function serveWork<I>(make: (input: I, progress: (part: number) => void) => Promise<ArrayBuffer> | ArrayBuffer) {
  self.onmessage = async ({ data }: MessageEvent<I>) => {
    try {
      const file = await make(data, (part) => answer({ part }))
      answer({ file }, [file])
    } catch (error) {
      answer({ error: errorText(error) })
    }
  }
}
