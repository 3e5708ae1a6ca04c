import type { ReactNode } from 'react'
import { createRoot } from 'react-dom/client'
import { KitProvider } from '../theme/KitProvider.tsx'
import { AppFrame } from './AppFrame.tsx'

/** For tests: a screen as the program shows it, without animations. Answers how to take it away again. */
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
