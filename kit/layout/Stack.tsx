import type { CSSProperties, ReactNode } from 'react'

interface Props {
  /** side by side instead of one under the other */
  row?: boolean
  gap?: 0 | 4 | 8 | 12 | 16 | 20 | 24 | 32
  align?: CSSProperties['alignItems']
  justify?: CSSProperties['justifyContent']
  wrap?: boolean
  /** takes the space that is left over */
  grow?: boolean
  /** as high as its place, such as a card that is stretched to its neighbours */
  fills?: boolean
  /** stays in sight while a longer pane beside it scrolls */
  sticks?: boolean
  children: ReactNode
}

/** Components in a column or row with one of the kit's gaps between them. */
export function Stack({ row, gap = 12, align, justify, wrap, grow, fills, sticks, children }: Props) {
  return (
    <div
      style={{
        display: 'flex',
        flexDirection: row ? 'row' : 'column',
        flexWrap: wrap ? 'wrap' : undefined,
        flex: grow ? '1 1 0' : undefined,
        alignItems: align ?? (row ? 'center' : undefined),
        justifyContent: justify,
        gap,
        height: fills ? '100%' : undefined,
        minWidth: 0,
        ...(sticks && { position: 'sticky', top: 0, alignSelf: 'start' }),
      }}
    >
      {children}
    </div>
  )
}
