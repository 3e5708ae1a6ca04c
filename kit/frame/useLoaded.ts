import { useEffect, useState } from 'react'

type Load<Part> = () => Promise<Part>

/** What came once is there at once. A failure is not kept, so the next one who asks tries again. */
const known = new WeakMap<object, unknown>()

export async function loadPart<Part>(load: Load<Part>): Promise<Part> {
  const part = (known.get(load) as Part | undefined) ?? (await load())
  known.set(load, part as object)
  return part
}

interface Loaded<Part> {
  /** none while it is on its way, and when it did not arrive */
  part?: Part
  failed: boolean
  retry: () => void
}

/** A part of the program whose code comes when it is first needed. `load` has to be the same function each time. */
export function useLoaded<Part>(load: Load<Part>): Loaded<Part> {
  const [failed, setFailed] = useState(false)
  const [, setTries] = useState(0)
  const part = known.get(load) as Part | undefined
  const isKnown = part !== undefined
  useEffect(() => {
    if (isKnown || failed) return
    let isHere = true
    loadPart(load).then(
      () => isHere && setTries((tries) => tries + 1),
      (error) => {
        console.error(error)
        if (isHere) setFailed(true)
      },
    )
    return () => {
      isHere = false
    }
  }, [load, isKnown, failed])
  return { part, failed, retry: () => setFailed(false) }
}
