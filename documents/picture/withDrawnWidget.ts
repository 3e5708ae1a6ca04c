import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { loadFonts, toDataUrl } from './fonts.ts'

/** Renders a widget off screen, waits for its fonts and images, passes it to `use` and removes it again. */
export async function withDrawnWidget<T>(
  widget: ReactNode,
  width: number,
  use: (drawn: HTMLElement) => Promise<T>,
): Promise<T> {
  const place = document.body.appendChild(document.createElement('div'))
  place.inert = true
  place.style.cssText = `position:absolute;left:${-(width + 200) * 3}px;top:0;width:${width}px`
  const root = createRoot(place)
  try {
    // not from within the caller's own drawing
    await Promise.resolve()
    flushSync(() => root.render(widget))
    const drawn = place.firstElementChild as HTMLElement | null
    if (!drawn || drawn.getBoundingClientRect().height === 0) throw new Error('Receipt render nahi hui')
    await loadFonts(drawn)
    await inlinePictures(drawn)
    return await use(drawn)
  } finally {
    root.unmount()
    place.remove()
  }
}

/** An image that cannot be loaded is hidden, so that the document is still produced. */
async function inlinePictures(drawn: HTMLElement): Promise<void> {
  await Promise.all(
    [...drawn.querySelectorAll('img')].map(async (picture) => {
      try {
        picture.src = await toDataUrl(picture.src)
        await picture.decode()
      } catch {
        picture.style.visibility = 'hidden'
        picture.removeAttribute('src')
      }
    }),
  )
}
