/** A designed document as plain data: boxes inside boxes, in points. `drawLayout` turns it into pages. */
export interface PdfLayout {
  title: string
  author: string
  creator: string
  width: number
  height: number
  margin: number
  /** one under the other; a block that no longer fits begins the next page, a table goes on there */
  body: readonly Block[]
  /** on top of every page but the first */
  laterHead?: Block
  /** at the foot of every page; `{page}` and `{pages}` in its texts are filled in */
  foot?: Block
}

export interface TextStyle {
  size: number
  weight?: 400 | 500 | 600 | 700 | 800
  colour?: string
  /** between the letters */
  spacing?: number
  align?: Align
}

export type Align = 'left' | 'center' | 'right'

/** A share of the width that is left, or a width of its own. */
export type Width = number | { fixed: number }

interface BoxStyle {
  fill?: string
  border?: string
  borderWidth?: number
  radius?: number
  padding?: readonly [vertical: number, horizontal: number]
  /** as wide as its text, and at this side of its place */
  hug?: Align
  /** in radians, anticlockwise; for a stamp with one line of text */
  turn?: number
}

interface RowStyle {
  widths?: readonly Width[]
  gap?: number
  /** `stretch` makes all boxes as high as the highest */
  align?: 'top' | 'middle' | 'bottom' | 'stretch'
}

export interface Table {
  type: 'table'
  widths: readonly Width[]
  /** of each column */
  styles: readonly TextStyle[]
  head: TableLine
  rows: readonly TableLine[]
}

export interface TableLine {
  cells: readonly string[]
  fill?: string
  /** for the whole line, over the columns' own */
  style?: Partial<TextStyle>
  /** of single cells, by column */
  colours?: Readonly<Record<number, string>>
}

export type Block =
  | ({ type: 'text'; text: string } & TextStyle)
  | { type: 'stack'; children: readonly Block[]; gap: number }
  | ({ type: 'row'; children: readonly Block[] } & RowStyle)
  | ({ type: 'box'; child: Block } & BoxStyle)
  | { type: 'space'; height: number }
  | { type: 'qr'; text: string; size: number }
  /** a PNG or JPEG as a data URL, fitted into a square */
  | { type: 'picture'; url: string; size: number }
  /** a filled outline whose corners are given in parts of a square */
  | { type: 'shape'; corners: readonly (readonly [x: number, y: number])[]; size: number; colour: string }
  | Table
  /** only in the body */
  | { type: 'newPage' }

/** A block may be left out by a condition. */
export type Blocks = readonly (Block | false | '' | undefined)[]

export const blocks = (some: Blocks): Block[] => some.filter((block): block is Block => !!block)

export const text = (text: string, style: TextStyle): Block => ({ type: 'text', text, ...style })
export const stack = (children: Blocks, gap = 0): Block => ({ type: 'stack', children: blocks(children), gap })
export const row = (children: Blocks, style: RowStyle = {}): Block => ({
  type: 'row',
  children: blocks(children),
  ...style,
})
export const box = (child: Block, style: BoxStyle): Block => ({ type: 'box', child, ...style })
export const space = (height = 0): Block => ({ type: 'space', height })
export const rule = (colour: string, height: number): Block => box(space(height), { fill: colour })
