import type { ReactNode } from 'react'
import { sharedValue } from '../sharedValue.ts'

interface Layer {
  key: number
  content: ReactNode
}

let keys = 0

/** The dialogs that are open, the newest last; `AppFrame` draws them. */
export const layers = sharedValue<readonly Layer[]>([])

/** Shows something over the page until it calls `close`; returns what it closed with. */
export function openLayer<T>(draw: (close: (result?: T) => void) => ReactNode): Promise<T | undefined> {
  return new Promise((resolve) => {
    const close = (result?: T) => {
      layers.set(layers.get().filter((other) => other !== layer))
      resolve(result)
    }
    const layer = { key: ++keys, content: draw(close) }
    layers.set([...layers.get(), layer])
  })
}
