import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { KitProvider } from '../theme/KitProvider.tsx'
import { AppFrame } from './AppFrame.tsx'

/** For tests: renders a screen as the program does, without animations. Returns a function that unmounts it. */
export function showInFrame(screen: ReactNode): () => void {
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  root.render(
    <KitProvider animations={false}>
      <AppFrame>{screen}</AppFrame>
    </KitProvider>,
  )
  return () => {
    root.unmount()
    place.remove()
  }
}
