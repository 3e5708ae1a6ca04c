/*
 * Mounts the gallery with the look asked for in the address. Without parameters it asks for the
 * general kind, light, with all samples.
 */
import { createRoot } from 'react-dom/client'
import { readBusinessType } from '#core/kinds.ts'
import { Gallery } from './Gallery.tsx'

/** `?kind=hardware&scheme=dark&part=Button` */
const asked = new URLSearchParams(location.search)

createRoot(document.getElementById('kit')!).render(
  <Gallery
    kind={readBusinessType(asked.get('kind') ?? 'general')}
    dark={asked.get('scheme') === 'dark'}
    part={asked.get('part') ?? ''}
  />,
)
