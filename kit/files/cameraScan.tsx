import { useEffect, useRef, useState } from 'react'
import { Button } from '../buttons/Button.tsx'
import { playBeep } from '../feedback/playSound.ts'
import { openSheet } from '../overlays/openSheet.tsx'
import { InfoBox } from '../surfaces/InfoBox.tsx'
import css from './cameraScan.module.css'
import { pickFile } from './pickFile.ts'

/** Reads a barcode or QR code with the camera; nothing when the user closes it. */
export function cameraScan(): Promise<string | undefined> {
  return openSheet<string>({
    title: 'Code scan karein',
    width: 520,
    content: (close) => <Scanner found={close} />,
  })
}

function Scanner({ found }: { found: (code: string) => void }) {
  const video = useRef<HTMLVideoElement>(null)
  const [problem, setProblem] = useState('')
  const done = useRef(found)

  useEffect(() => {
    const stop = new AbortController()
    watch(video.current!, stop.signal).then(
      (code) => {
        if (!code) return
        playBeep()
        done.current(code)
      },
      () => setProblem('Camera nahi khula. Ijazat dein, ya code ki tasveer chunein.'),
    )
    return () => stop.abort()
  }, [])

  async function readPicture() {
    const file = await pickFile('image/*')
    if (!file) return
    const { readCodes } = await import('./readCodes.ts')
    const [code] = await readCodes(file).catch(() => [])
    if (code) found(code)
    else setProblem('Is tasveer mein koi code nahi mila.')
  }

  return (
    <div className={css.scanner}>
      <video ref={video} className={css.video} muted playsInline hidden={problem !== ''} />
      {problem && <InfoBox tone="warning">{problem}</InfoBox>}
      <Button icon="photo" label="Tasveer se" onPress={readPicture} />
    </div>
  )
}

/** Shows the camera until a code is in it. */
async function watch(video: HTMLVideoElement, stop: AbortSignal): Promise<string | undefined> {
  const camera = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1280 } },
  })
  const release = () => {
    for (const track of camera.getTracks()) track.stop()
  }
  try {
    if (stop.aborted) return undefined
    video.srcObject = camera
    await video.play()
    const { readCodes } = await import('./readCodes.ts')
    while (!stop.aborted) {
      const [code] = await readCodes(video)
      if (code) return code
      await new Promise((resolve) => setTimeout(resolve, 120))
    }
    return undefined
  } catch (error) {
    if (stop.aborted) return undefined
    throw error
  } finally {
    release()
  }
}
