/**
 * Makes the font files: `node tools/assets/fonts.ts`. What it writes is kept in the repository; run it again only after
 * a change of the font packages or of this script.
 *
 * The screen's figures are a font of their own: Poppins has no digits of equal width, so columns of amounts would not
 * stand under each other. Here its digits are centred in cells of one width, and the 1 gets a foot that fills its cell.
 */
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { Font, type TTF, woff2 } from 'fonteditor-core'

const packages = 'node_modules/@expo-google-fonts'
const figures = 'kit/theme/fonts'
const files = 'web/public/assets/fonts'

await woff2.init()
mkdirSync(figures, { recursive: true })
mkdirSync(files, { recursive: true })

// the width of a digit by weight, in units of 1000 to the em
const cells = { '400Regular': 600, '500Medium': 605, '600SemiBold': 615, '700Bold': 625, '800ExtraBold': 635 }
for (const [face, cell] of Object.entries(cells)) makeFigures(face, cell)
copyFileSync(`${packages}/poppins/LICENSE_FONT`, `${figures}/LICENSE`)

// whole fonts, for PDF files and receipts
for (const face of Object.keys(cells)) copyFont('poppins', 'Poppins', face, `Poppins-${face.slice(3)}`)
for (const face of ['500Medium', '600SemiBold', '700Bold', '800ExtraBold'])
  copyFont('roboto', 'Roboto', face, `Roboto-${face.slice(3)}`)
for (const face of ['400Regular', '700Bold'])
  copyFont('noto-naskh-arabic', 'NotoNaskhArabic', face, `NotoNaskhArabic-${face.slice(3)}`)
copyFont('roboto-mono', 'RobotoMono', '400Regular', 'RobotoMono')

function copyFont(folder: string, family: string, face: string, name: string): void {
  copyFileSync(`${packages}/${folder}/${face}/${family}_${face}.ttf`, `${files}/${name}.ttf`)
  copyFileSync(`${packages}/${folder}/LICENSE_FONT`, `${files}/${family}-LICENSE.txt`)
}

function makeFigures(face: string, cell: number): void {
  const source = readFileSync(`${packages}/poppins/${face}/Poppins_${face}.ttf`)
  const digits = [...'0123456789'].map((digit) => digit.charCodeAt(0))
  const font = Font.create(source, { type: 'ttf', subset: digits })
  const ttf = font.get()
  for (const glyph of ttf.glyf) {
    if (!glyph.unicode?.length) continue
    if (glyph.unicode[0] === 0x31) addFoot(glyph, cell)
    centre(glyph, cell)
  }
  Object.assign(ttf.name, {
    fontFamily: 'App Figures',
    fullName: `App Figures ${face}`,
    postScriptName: `AppFigures-${face}`,
  })
  const packed = font.write({ type: 'woff2', hinting: false }) as ArrayBuffer
  writeFileSync(`${figures}/app-figures-${face.slice(0, 3)}.woff2`, Buffer.from(packed))
}

type Glyph = TTF.Glyph

/** The 1 is a flag (two points), the stem's four corners and the flag's underside; the foot goes under the stem. */
function addFoot(glyph: Glyph, cell: number): void {
  const [top, under, right, , left, ...rest] = glyph.contours[0]
  const thick = under.y - top.y
  const out = Math.round((0.58 * cell - (right.x - left.x)) / 2)
  const foot = [
    [right.x, thick],
    [right.x + out, thick],
    [right.x + out, 0],
    [left.x - out, 0],
    [left.x - out, thick],
    [left.x, thick],
  ].map(([x, y]) => ({ x, y, onCurve: true }))
  glyph.contours[0] = [top, under, right, ...foot, ...rest]
}

function centre(glyph: Glyph, cell: number): void {
  const points = glyph.contours.flat()
  const xs = points.map((point) => point.x)
  const shift = Math.round((cell - Math.min(...xs) - Math.max(...xs)) / 2)
  for (const point of points) point.x += shift
  glyph.xMin = Math.min(...xs) + shift
  glyph.xMax = Math.max(...xs) + shift
  glyph.leftSideBearing = glyph.xMin
  glyph.advanceWidth = cell
}
