import { dotted, withoutZeros } from '#core/formats/texts.ts'
import { combinationKey } from '#core/products/variants.ts'
import { barcodeWords, costWords, nameWords, notRates, saleWords, stockWords } from '#documents/import/headingWords.ts'
import type { ImportedRow } from '#documents/import/ImportPreview.tsx'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import type { ArticleImportRow, ImportedArticle } from './importArticles.ts'

type Field = keyof ArticleImportRow

export interface ArticleRow extends ArticleImportRow, ImportedRow {}

export const articleSheet: SheetSource<Field> = {
  words: {
    size: ['size'],
    colour: ['colour', 'color', 'rang', 'clr'],
    article: ['article', 'design', ...nameWords],
    category: ['categ', 'qisam', 'group', 'department'],
    qty: stockWords,
    purchase: costWords,
    sale: saleWords,
    barcode: [...barcodeWords, 'code'],
    brand: ['brand', 'company'],
    season: ['season', 'collection'],
  },
  ignore: notRates,
  shown: { article: 'Article', sale: 'Sale', purchase: 'Khareed', qty: 'Stock' },
  required: ['article'],
  noColumn: 'File mein "Article" wala column nahi mila. Template istemal karein.',
}

/** A row without an article or a sale rate is shown, and not imported. */
export const readArticleImportRows = (rows: readonly SheetRow<Field>[]): ArticleRow[] => rows.map(readRow)

function readRow(row: SheetRow<Field>): ArticleRow {
  const number = (field: Field) => row.amount(field) ?? 0
  const unread = row.quoteUnread(['qty', 'purchase'])
  const noRate = row.quoteUnread(['sale'])
  const rateProblem = number('sale') > 0 ? undefined : noRate ? `${noRate} rate nahi` : 'Sale rate nahi hai'
  const problem = row.text('article') ? rateProblem : 'Article ka naam nahi'
  return {
    line: row.line,
    article: row.text('article'),
    category: row.text('category'),
    size: row.text('size') || 'Free',
    colour: row.text('colour'),
    barcode: row.barcode('barcode'),
    brand: row.text('brand'),
    season: row.text('season'),
    qty: number('qty'),
    purchase: number('purchase'),
    sale: number('sale'),
    problem,
    warning: dotted(unread && `${unread} samajh nahi aaya, 0 lagega`, row.quoteCutBarcode('barcode')) || undefined,
  }
}

/** What the shop has already, to tell the user what the import will leave alone. */
export interface KnownGoods {
  /** the stored product of this article, colour and size */
  productOf(row: ArticleRow): { barcode: string } | undefined
  hasBarcode(barcode: string): boolean
}

export function withWarnings(rows: readonly ArticleRow[], known: KnownGoods): ArticleRow[] {
  const [combinations, barcodes] = [new Set<string>(), new Set<string>()]
  const isSeen = (seen: Set<string>, key: string) => seen.size === seen.add(key).size
  return rows.map((row) => {
    if (row.problem) return row
    const { article, colour, size, barcode } = row
    const stored = known.productOf(row)
    const key = withoutZeros(barcode)
    const isOwn = stored && key === withoutZeros(stored.barcode)
    const isTaken = barcode && !isOwn && (isSeen(barcodes, key) || known.hasBarcode(barcode))
    const warnings = [
      row.warning,
      stored && 'Pehle se hai: stock aur rate nahi badlenge',
      isSeen(combinations, `${article}|${combinationKey(colour, size)}`) && 'Dobara aayi hai: aakhri row lagegi',
      isTaken && 'Barcode kisi aur maal par hai, nahi lagega',
    ]
    return { ...row, warning: dotted(...warnings) || undefined }
  })
}

/** Finds the stored spelling of an article's name, whatever the letter case; a new name stays as it is. */
export function storedNames(articles: readonly string[]): (written: string) => string {
  const exact = new Set(articles)
  const byLowerCase = new Map(articles.map((name) => [name.toLowerCase(), name]))
  return (written) => (exact.has(written) ? written : (byLowerCase.get(written.toLowerCase()) ?? written))
}

export const groupArticles = (
  rows: readonly ArticleImportRow[],
  nameOf: (written: string) => string,
  defaultCategory: string,
): ImportedArticle[] =>
  [...Map.groupBy(rows, (row) => nameOf(row.article))].map(([article, own]) => ({
    article,
    category: own[0].category || defaultCategory,
    rows: own,
  }))
