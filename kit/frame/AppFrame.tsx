import type { ReactNode } from 'react'
import { layers } from '../overlays/layers.ts'
import { Notices } from '../overlays/Notices.tsx'
import { useShared } from '../sharedValue.ts'
import { useLook } from '../theme/KitProvider.tsx'
import css from './AppFrame.module.css'
import { useBackKeys } from './backRequests.ts'
import { Stage } from './Stage.tsx'

/**
 * The root of the page, directly under the providers that dialogs need too (`KitProvider`, the shop). It draws what
 * plain functions open from anywhere (`confirm`, `openForm`, `notice` ...) and holds the page's one key listener.
 */
export function AppFrame({ children }: { children: ReactNode }) {
  const open = useShared(layers)
  const { widthCap } = useLook()
  useBackKeys()
  return (
    <>
      <Stage active={open.length === 0}>
        <div className={css.page} style={{ maxWidth: widthCap }}>
          {children}
        </div>
      </Stage>
      {open.map((layer, place) => (
        <Stage key={layer.key} active={place === open.length - 1}>
          {layer.content}
        </Stage>
      ))}
      <Notices />
    </>
  )
}
