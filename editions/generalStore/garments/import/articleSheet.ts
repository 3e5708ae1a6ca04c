import { dotted } from '#core/formats/texts.ts'
import { barcodeWords, costWords, nameWords, notRates, saleWords, stockWords } from '#documents/import/headingWords.ts'
import type { ImportedRow } from '#documents/import/ImportPreview.tsx'
import type { SheetSource } from '#documents/import/pickSheet.ts'
import type { SheetRow } from '#documents/import/sheetRows.ts'
import type { ArticleImportRow, ImportedArticle } from './importArticles.ts'

type Field = keyof ArticleImportRow

export interface ArticleRow extends ArticleImportRow, ImportedRow {}

/** "Art. No." and "Design #" say which article it is. A name or description may be that of several. */
const numberWords = ['article', 'art', 'design', 'style'].flatMap((word) =>
  ['no', '#', 'number', 'code'].map((end) => `${word} ${end}`),
)

export const articleSheet: SheetSource<Field> = {
  words: {
    size: ['size'],
    colour: ['colour', 'color', 'rang', 'clr'],
    article: ['article', ...numberWords, 'article name', 'design', ...nameWords],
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
