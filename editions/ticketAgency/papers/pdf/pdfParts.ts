/*
 * Gives the agency's papers one look through small functions that return layout blocks and keep no
 * state. Text goes through ink, and grey and caption only set other defaults on it. A paper puts
 * its blocks together, usually with pdfHeader on top, and hands them to agencyPdf, which adds the
 * page size, margin, running head and foot.
 */
import { formatDate } from '#core/formats/dates.ts'
import { present } from '#core/formats/present.ts'
import { dotted } from '#core/formats/texts.ts'
import type { LabelValue } from '#core/receipts/receipt.ts'
import type { ShopController } from '#core/shop/ShopController.ts'
import { shopLogo } from '#core/shop/shopLogo.ts'
import {
  type Align,
  type Block,
  type Blocks,
  blocks,
  box,
  type PdfLayout,
  row,
  rule,
  space,
  stack,
  type Table,
  type TableLine,
  type TextStyle,
  text,
  type Width,
} from '#documents/pdf/layout.ts'
import { amountInWords } from '#kit/formats/numberWords.ts'
import { themeFor } from '#kit/theme/KindTheme.ts'
import { companyOf } from '../../agency.ts'
import { softwareCredit } from '../agencyReceipt.ts'

// The frame and the pieces that the agency's PDF files share. Sizes are in points.

const theme = themeFor('airvane')

/**
 * The accent and its tint follow the theme; the other colours are fixed, so paid, due and refund
 * look the same under any theme.
 */
export const colours = {
  dark: '#0F2137',
  grey: '#55617A',
  white: '#FFFFFF',
  line: '#D5DDE8',
  stripe: '#F5F8FB',
  accent: theme.main,
  tint: theme.tint,
  paid: '#12703A',
  paidTint: '#DFF3E6',
  due: '#B42318',
  dueTint: '#FDE8E6',
  refund: '#B45309',
}

/**
 * The exact numbers matter, because agencyPdf picks the margin by comparing them. The A5 height
 * equals the A4 width, which is how the share menu finds a sideways A5 page and prints it at the
 * top of a whole A4 sheet.
 */
export const pages = { a4: { width: 595.28, height: 841.89 }, a5: { width: 419.53, height: 595.28 } }

export const turned = ({ width, height }: typeof pages.a4) => ({ width: height, height: width })

/**
 * Size and weight are left out because ink takes them as its own arguments.
 */
type Style = Omit<TextStyle, 'size' | 'weight'>

/**
 * The style is spread last, so a colour given by the caller replaces the dark default. The same
 * holds for grey and caption.
 */
export const ink = (content: string, size: number, weight: TextStyle['weight'] = 400, style?: Style): Block =>
  text(content, { size, weight, colour: colours.dark, ...style })

export const grey = (content: string, size: number, style?: Style): Block =>
  ink(content, size, 400, { colour: colours.grey, ...style })

export const caption = (content: string, style?: Style): Block =>
  ink(content.toUpperCase(), 6.8, 600, { colour: colours.grey, spacing: 1.2, ...style })

export const sectionTitle = (title: string): Block => stack([space(12), ink(title, 10, 700), space(4)])

export const framed = (children: Blocks, gap = 1): Block =>
  box(stack(children, gap), { border: colours.line, radius: 6, padding: [9, 10] })

export const pill = (word: string, isGood: boolean, hug: Align = 'right'): Block =>
  box(ink(word.toUpperCase(), 7, 700, { spacing: 1, colour: isGood ? colours.paid : colours.due }), {
    fill: isGood ? colours.paidTint : colours.dueTint,
    radius: 7,
    padding: [2.4, 8],
    hug,
  })

/**
 * The fixed label width lines the values up from row to row.
 */
export const labelRow = (label: string, value: Block): Block =>
  row([grey(label, 8.5), value], { widths: [{ fixed: 82 }, 1], gap: 4 })

export const labelRows = (rows: readonly LabelValue[], align?: Align): Block[] =>
  rows.map(([label, value]) => labelRow(label, ink(value, 8.5, 500, { align })))

export const inWords = (amount: number): Block =>
  row([ink('In words:', 7.8, 700), ink(amountInWords(amount), 7.8)], { widths: [{ fixed: 42 }, 1] })

export const signature = (label: string): Block =>
  stack([rule(colours.grey, 0.6), grey(label, 7.8, { align: 'center' })], 3)

/**
 * The picture is 6 points smaller than the box to make room for 3 points of padding on both sides.
 * Without a logo, the first letter of the shop's name is drawn instead.
 */
function logoBox(shop: ShopController, size: number): Block {
  const url = shopLogo(shop)
  if (url) return box({ type: 'picture', url, size: size - 6 }, { border: colours.line, radius: 6, padding: [3, 3] })
  // Spreading the name splits it by whole characters, so a first character made of two code units
  // is not cut in half. The name must not be empty.
  const letter = ink([...companyOf(shop).shopName][0].toUpperCase(), size / 2, 800, {
    colour: colours.white,
    align: 'center',
  })
  return box(letter, { fill: colours.accent, radius: 8, padding: [0.15 * size, 0] })
}

/** The logo with the company's name and how to reach it. */
export function brandBlock(shop: ShopController, logoSize: number, nameSize = 16): Block {
  const { shopName, tagline, address, phone, email } = companyOf(shop)
  const lines = present(tagline, address.trim(), dotted(phone, email)).map((line) => grey(line, 7.8))
  return row([logoBox(shop, logoSize), stack([ink(shopName, nameSize, 700), ...lines])], {
    widths: [{ fixed: logoSize }, 1],
    gap: 10,
  })
}

/**
 * Titles longer than 16 characters are set smaller to fit beside the brand: "TICKET INVOICE" gets
 * size 20, "STATEMENT OF ACCOUNT" size 16. An empty badge is left out.
 */
export function pdfHeader(shop: ShopController, title: string, subtitle: string, badge: string): Block {
  const right = stack([
    ink(title, title.length > 16 ? 16 : 20, 800, { colour: colours.accent, spacing: 0.6, align: 'right' }),
    grey(subtitle, 8, { align: 'right' }),
    space(4),
    badge &&
      box(ink(badge, 9.5, 700, { spacing: 0.5 }), { fill: colours.tint, radius: 5, padding: [2.5, 8], hug: 'right' }),
  ])
  const line = row([rule(colours.dark, 2), rule(colours.accent, 2)], { widths: [6, 4] })
  return stack([row([brandBlock(shop, 44, 17), right], { widths: [11, 8], gap: 10 }), space(10), line, space(12)])
}

export type PdfColumn = readonly [heading: string, width: Width, align?: Align]

interface TableLook {
  size: number
  footer?: readonly string[]
}

export function stripedTable(
  columns: readonly PdfColumn[],
  rows: readonly (readonly string[] | TableLine)[],
  { size, footer }: TableLook,
): Table {
  // Every second line is striped. The stripe is spread first, so a line that brings its own fill,
  // such as a total, keeps it.
  const lines = rows.map(
    (line, at): TableLine => ({
      ...(at % 2 === 1 && { fill: colours.stripe }),
      ...('cells' in line ? line : { cells: line }),
    }),
  )
  // The footer is added after the striping and does not take part in it. It needs one cell for
  // each column.
  return {
    type: 'table',
    widths: columns.map(([, width]) => width),
    styles: columns.map(([, , align]) => ({ size, align, colour: colours.dark })),
    head: {
      cells: columns.map(([heading]) => heading.toUpperCase()),
      fill: colours.dark,
      style: { colour: colours.white, weight: 600, size: size - 1.2 },
    },
    rows: footer ? [...lines, { cells: footer, fill: colours.tint, style: { weight: 700 } }] : lines,
  }
}

/** A document of the company, with its footer on every page. */
export function agencyPdf(shop: ShopController, title: string, page: typeof pages.a4, body: Blocks): PdfLayout {
  const { shopName } = companyOf(shop)
  // The braces around page and pages are plain text here, since the page count is not known until
  // the layout is drawn.
  const printed = `${formatDate(Date.now(), 'd MMM yyyy h:mm a')} • Page {page}/{pages}`
  // An A5 page is recognised by its short side, upright or turned, and gets the narrower margin of
  // 26 points; others get 34.
  return {
    ...page,
    title,
    author: shopName,
    creator: 'Tallivo Airvane',
    margin: page.width === pages.a5.width || page.height === pages.a5.width ? 26 : 34,
    body: blocks(body),
    laterHead: stack([grey(`${shopName} - ${title}`, 8), space(8)]),
    foot: row([grey(softwareCredit, 6.8), grey(printed, 6.8, { align: 'right' })]),
  }
}
