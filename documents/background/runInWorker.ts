import type { WorkerAnswer } from './serveWork.ts'
import { withProgress } from './withProgress.tsx'

/** Makes a file in a worker, so that the page stays responsive. Longer work shows its progress and can be cancelled. */
export function runInWorker(title: string, open: () => Worker, input: unknown): Promise<ArrayBuffer | undefined> {
  return withProgress(title, ({ report, signal }) => {
    const worker = open()
    signal.addEventListener('abort', () => worker.terminate(), { once: true })
    return new Promise<ArrayBuffer>((resolve, reject) => {
      worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) => {
        if ('part' in data) return report(data.part)
        worker.terminate()
        if ('file' in data) resolve(data.file)
        else reject(new Error(data.error))
      }
      worker.onerror = ({ message }) => {
        worker.terminate()
        reject(new Error(message || 'Kaam shuru nahi ho saka.'))
      }
      worker.postMessage(input)
    })
  })
}
