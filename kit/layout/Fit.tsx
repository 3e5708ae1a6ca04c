import { type ReactNode, useLayoutEffect, useRef } from 'react'

interface Props {
  /** in px; a smaller figure cannot be read on the screen */
  smallest?: number
  children: ReactNode
}

/**
 * Keeps a figure on one line: too long for its place, it shrinks. Half an amount would be a wrong amount, so what is cut
 * off even then ends with an ellipsis.
 */
export function Fit({ smallest = 10.5, children }: Props) {
  const frame = useRef<HTMLDivElement>(null)
  const figure = useRef<HTMLSpanElement>(null)
  const measured = useRef<string>(undefined)

  // Measuring lays the whole page out, so it is done only for a new figure.
  useLayoutEffect(() => {
    const text = figure.current!.textContent
    if (text !== measured.current) shrink(frame.current!, figure.current!, smallest)
    measured.current = text
  })
  useLayoutEffect(() => {
    const again = () => shrink(frame.current!, figure.current!, smallest)
    const observer = new ResizeObserver(again)
    observer.observe(frame.current!)
    // a figure is wider or narrower in its own font than in the one that stood in for it
    document.fonts.addEventListener('loadingdone', again)
    return () => {
      observer.disconnect()
      document.fonts.removeEventListener('loadingdone', again)
    }
  }, [smallest])

  return (
    <div ref={frame} style={{ minWidth: 0, overflow: 'hidden', textOverflow: 'ellipsis', whiteSpace: 'nowrap' }}>
      <span ref={figure} style={{ display: 'inline-block' }}>
        {children}
      </span>
    </div>
  )
}

function shrink(frame: HTMLElement, figure: HTMLElement, smallest: number): void {
  Object.assign(figure.style, { fontSize: '', display: 'inline-block' })
  let size = Number.parseFloat(getComputedStyle(figure).fontSize)
  // the currency and the letter spacing do not shrink along, so the first measure may fall short
  for (let round = 0; round < 3 && size > smallest && figure.offsetWidth > frame.clientWidth; round++) {
    size = Math.max(smallest, (size * frame.clientWidth) / figure.offsetWidth - 0.1)
    figure.style.fontSize = `${size}px`
  }
  // only a text that runs through gets an ellipsis
  if (figure.offsetWidth > frame.clientWidth) figure.style.display = 'inline'
}
