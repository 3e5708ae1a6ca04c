import { say } from '#core/formats/say.ts'
import type { BulkRun } from '#core/shop/inSlices.ts'
import { Button } from '#kit/buttons/Button.tsx'
import { ProgressBar } from '#kit/charts/ProgressBar.tsx'
import { useUnsaved } from '#kit/frame/unsaved.ts'
import { Spinner } from '#kit/icons/Spinner.tsx'
import { Dialog } from '#kit/overlays/Dialog.tsx'
import { openLayer } from '#kit/overlays/layers.ts'
import { type SharedValue, sharedValue, useShared } from '#kit/sharedValue.ts'

interface Work {
  /** how much is done, from 0 to 1 */
  report: (part: number) => void
  /** ends when the user stops the work */
  signal: AbortSignal
}

/** work shorter than this shows no progress dialog */
const patience = 400

/** Shows the progress of long work, with a button to cancel it. Returns undefined if cancelled. */
export async function withProgress<T>(
  title: string,
  run: (work: Work) => Promise<T>,
  { canStop = true } = {},
): Promise<T | undefined> {
  const done = sharedValue(0)
  const stop = new AbortController()
  let close: (() => void) | undefined
  const timer = setTimeout(() => {
    void openLayer((end) => {
      close = end
      return <Progress title={title} done={done} onStop={canStop ? () => stop.abort() : undefined} />
    })
  }, patience)
  const stopped = new Promise<undefined>((resolve) =>
    stop.signal.addEventListener('abort', () => resolve(undefined), { once: true }),
  )
  try {
    return await Promise.race([run({ report: done.set, signal: stop.signal }), stopped])
  } finally {
    clearTimeout(timer)
    close?.()
  }
}

/** Shows the progress of a bulk change. Stopped early, it still waits for the result, which says what was stored. */
export async function withBulkProgress<T>(
  title: string,
  change: (run: BulkRun) => Promise<T>,
  options?: { canStop: boolean },
): Promise<T> {
  let result!: Promise<T>
  await withProgress(
    title,
    ({ report, signal }) => {
      result = change({ signal, progress: (done, all) => report(done / all) })
      return result
    },
    options,
  )
  return result
}

interface Props {
  title: string
  done: SharedValue<number>
  onStop?: () => void
}

function Progress({ title, done, onStop }: Props) {
  const part = useShared(done)
  // a window that is closed now takes the work with it
  useUnsaved(() => true)
  return (
    <Dialog
      title={title}
      width={360}
      onDismiss={() => onStop?.()}
      foot={onStop && <Button kind="quiet" label={say('Stop', 'Rokein')} onPress={onStop} />}
    >
      {part > 0 ? <ProgressBar part={part} label={title} /> : <Spinner form="page" label={title} />}
    </Dialog>
  )
}
