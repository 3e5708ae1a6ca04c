import { strToU8, zipSync } from 'fflate'
import { escapeXml } from '../xml.ts'
import { dateFormats, type WorksheetSpec, writeWorksheetXml } from './writeWorksheetXml.ts'

const head = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>'
const main = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main'
const documents = 'http://schemas.openxmlformats.org/officeDocument/2006'
const packages = 'http://schemas.openxmlformats.org/package/2006'
const partType = 'application/vnd.openxmlformats-officedocument.spreadsheetml'

/** A workbook file with these sheets; the shop is named as its author. */
export function buildWorkbook(
  sheets: readonly WorksheetSpec[],
  shopName: string,
  progress: (part: number) => void = () => undefined,
): Uint8Array<ArrayBuffer> {
  const names = sheetNames(sheets)
  const parts: Record<string, string> = {
    '[Content_Types].xml': contentTypes(sheets.length),
    '_rels/.rels': relationships([
      [`${documents}/relationships/officeDocument`, 'xl/workbook.xml'],
      [`${packages}/relationships/metadata/core-properties`, 'docProps/core.xml'],
    ]),
    'docProps/core.xml': coreProperties(shopName),
    'xl/workbook.xml': workbookXml(names),
    'xl/_rels/workbook.xml.rels': relationships([
      ...names.map((_, place) => [`${documents}/relationships/worksheet`, `worksheets/sheet${place + 1}.xml`] as const),
      [`${documents}/relationships/styles`, 'styles.xml'],
    ]),
    'xl/styles.xml': stylesXml,
  }
  sheets.forEach((sheet, place) => {
    parts[`xl/worksheets/sheet${place + 1}.xml`] = writeWorksheetXml(sheet)
    // packing takes as long again
    progress((place + 1) / sheets.length / 2)
  })
  const files = Object.fromEntries(Object.entries(parts).map(([name, xml]) => [name, strToU8(xml)]))
  return zipSync(files, { level: 3 }) as Uint8Array<ArrayBuffer>
}

/** Spreadsheet programs refuse longer names, some characters, and two sheets of one name. */
function sheetNames(sheets: readonly WorksheetSpec[]): string[] {
  const taken = new Set<string>()
  return sheets.map(({ name }, place) => {
    const clean = name
      .replace(/[\p{Cc}[\]:*?/\\]/gu, ' ')
      .replace(/^'+|'+$/g, '')
      .trim()
    const wanted = clean.slice(0, 31) || `Sheet${place + 1}`
    let free = wanted
    for (let copy = 2; taken.has(free.toLowerCase()); copy++) free = `${wanted.slice(0, 27)} ${copy}`
    taken.add(free.toLowerCase())
    return free
  })
}

function contentTypes(sheetCount: number): string {
  const overrides = [
    ['/xl/workbook.xml', `${partType}.sheet.main+xml`],
    ['/xl/styles.xml', `${partType}.styles+xml`],
    ['/docProps/core.xml', 'application/vnd.openxmlformats-package.core-properties+xml'],
    ...Array.from({ length: sheetCount }, (_, place) => [
      `/xl/worksheets/sheet${place + 1}.xml`,
      `${partType}.worksheet+xml`,
    ]),
  ]
  return (
    `${head}<Types xmlns="${packages}/content-types">` +
    '<Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/>' +
    '<Default Extension="xml" ContentType="application/xml"/>' +
    overrides.map(([part, type]) => `<Override PartName="${part}" ContentType="${type}"/>`).join('') +
    '</Types>'
  )
}

const relationships = (targets: readonly (readonly [type: string, target: string])[]): string =>
  `${head}<Relationships xmlns="${packages}/relationships">${targets
    .map(([type, target], place) => `<Relationship Id="rId${place + 1}" Type="${type}" Target="${target}"/>`)
    .join('')}</Relationships>`

const workbookXml = (names: readonly string[]): string =>
  `${head}<workbook xmlns="${main}" xmlns:r="${documents}/relationships"><sheets>${names
    .map((name, place) => `<sheet name="${escapeXml(name)}" sheetId="${place + 1}" r:id="rId${place + 1}"/>`)
    .join('')}</sheets></workbook>`

function coreProperties(shopName: string): string {
  const made = new Date().toISOString().replace(/\.\d+/, '')
  return (
    `${head}<cp:coreProperties xmlns:cp="${packages}/metadata/core-properties" ` +
    'xmlns:dc="http://purl.org/dc/elements/1.1/" xmlns:dcterms="http://purl.org/dc/terms/" ' +
    'xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">' +
    `<dc:creator>${escapeXml(shopName)}</dc:creator>` +
    `<dcterms:created xsi:type="dcterms:W3CDTF">${made}</dcterms:created></cp:coreProperties>`
  )
}

/** The program's own date formats have numbers that spreadsheet programs leave free. */
const firstFormat = 164

/** Cell formats in the order that the sheets name them: plain, header, title, number, dates. */
const stylesXml =
  `${head}<styleSheet xmlns="${main}"><numFmts count="${dateFormats.length}">` +
  dateFormats.map((code, place) => `<numFmt numFmtId="${firstFormat + place}" formatCode="${code}"/>`).join('') +
  '</numFmts>' +
  '<fonts count="3"><font><sz val="11"/><name val="Calibri"/></font>' +
  '<font><b/><sz val="11"/><color rgb="FFFFFFFF"/><name val="Calibri"/></font>' +
  '<font><b/><sz val="14"/><name val="Calibri"/></font></fonts>' +
  '<fills count="3"><fill><patternFill patternType="none"/></fill><fill><patternFill patternType="gray125"/></fill>' +
  '<fill><patternFill patternType="solid"><fgColor rgb="FF1B3F94"/><bgColor indexed="64"/></patternFill></fill></fills>' +
  '<borders count="1"><border><left/><right/><top/><bottom/><diagonal/></border></borders>' +
  '<cellStyleXfs count="1"><xf numFmtId="0" fontId="0" fillId="0" borderId="0"/></cellStyleXfs>' +
  `<cellXfs count="${4 + dateFormats.length}"><xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0"/>` +
  '<xf numFmtId="0" fontId="1" fillId="2" borderId="0" xfId="0" applyFont="1" applyFill="1"/>' +
  '<xf numFmtId="0" fontId="2" fillId="0" borderId="0" xfId="0" applyFont="1"/>' +
  '<xf numFmtId="0" fontId="0" fillId="0" borderId="0" xfId="0" applyAlignment="1"><alignment horizontal="right"/></xf>' +
  dateFormats
    .map(
      (_, place) =>
        `<xf numFmtId="${firstFormat + place}" fontId="0" fillId="0" borderId="0" xfId="0" applyNumberFormat="1"/>`,
    )
    .join('') +
  '</cellXfs><cellStyles count="1"><cellStyle name="Normal" xfId="0" builtinId="0"/></cellStyles></styleSheet>'
