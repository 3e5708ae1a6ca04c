import { type ReactNode, useRef } from 'react'
import { useOwnWidth } from '#kit/frame/widths.ts'
import css from './PaperSheet.module.css'
import { MostRows } from './PrintTable.tsx'

export interface PaperForm {
  page: ReactNode
  /** in pixels: 794 is A4, 302 the 80 mm roll */
  width?: number
  minHeight?: number
  /** leaves the sheet's own padding out, for a flyer */
  edgeToEdge?: boolean
}

export const a4Width = 794

export const isRoll = (width: number): boolean => width < 500

/** The white sheet that is previewed, printed and made into a picture. */
export function PaperSheet({ page, width = a4Width, minHeight = 0, edgeToEdge }: PaperForm) {
  const padding = edgeToEdge ? 0 : isRoll(width) ? 12 : 32
  return (
    <div className={css.sheet} style={{ width, minHeight, padding }}>
      {page}
    </div>
  )
}

const previewRows = 300

/** The sheet on the screen, made smaller where there is less room. */
export function PaperPreview(paper: PaperForm) {
  const frame = useRef<HTMLDivElement>(null)
  const room = useOwnWidth(frame)
  const { width = a4Width } = paper
  return (
    <div ref={frame} className={css.preview} style={{ maxWidth: width }}>
      {room > 0 && (
        <div style={{ zoom: room / width }}>
          <MostRows value={previewRows}>
            <PaperSheet {...paper} />
          </MostRows>
        </div>
      )}
    </div>
  )
}
