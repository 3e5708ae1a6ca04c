import { useState } from 'react'
import { Segmented } from '../buttons/Segmented.tsx'
import { Stack } from '../layout/Stack.tsx'
import { Photo } from './Photo.tsx'

const zooms = [1, 2, 4].map((value) => ({ value, label: `${value}×` }))

/** A picture whose small print has to be read: it can be enlarged, and is then moved by scrolling. */
export function ZoomPhoto({ source, label }: { source: string; label: string }) {
  const [zoom, setZoom] = useState(1)
  const size = `${zoom * 100}%`
  return (
    <Stack gap={8}>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the arrows move the enlarged picture */}
      <section aria-label={label} tabIndex={0} style={{ height: '56dvh', overflow: 'auto' }}>
        <div style={{ width: size, height: size }}>
          <Photo source={source} label={label} fit="contain" />
        </div>
      </section>
      <Segmented label="Zoom" choices={zooms} value={zoom} onChange={setZoom} wide />
    </Stack>
  )
}
