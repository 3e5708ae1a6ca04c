import type { ReactNode } from 'react'
import type { IconKey } from '../icons/IconKey.ts'
import { Dialog } from './Dialog.tsx'
import { openLayer } from './layers.ts'

interface Sheet<T> {
  title?: string
  subtitle?: string
  icon?: IconKey
  /** widest form in pixels */
  width?: number
  content: (close: (result?: T) => void) => ReactNode
  /** buttons that stay in sight while the content scrolls */
  foot?: (close: (result?: T) => void) => ReactNode
}

/**
 * Shows a short piece of work over the page: a dialog in the middle, on narrow windows a sheet at the foot.
 * Returns what it closed with, undefined if cancelled.
 */
export function openSheet<T = void>({ content, foot, ...frame }: Sheet<T>): Promise<T | undefined> {
  return openLayer<T>((close) => (
    <Dialog sheet {...frame} onDismiss={() => close()} foot={foot?.(close)}>
      {content(close)}
    </Dialog>
  ))
}
