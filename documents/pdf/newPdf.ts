import { jsPDF } from 'jspdf'

/** points in a millimetre */
export const mm = 72 / 25.4

export const a4 = { width: 210 * mm, height: 297 * mm }

// It would fetch what it cannot read as a picture, from wherever a record says.
Object.assign(jsPDF.API, { loadFile: () => '' })

const faces = {
  Roboto: { normal: 'Roboto-Medium.ttf', bold: 'Roboto-Bold.ttf' },
  // holds Latin letters too, so that a text in both scripts needs one font alone
  Naskh: { normal: 'NotoNaskhArabic-Regular.ttf', bold: 'NotoNaskhArabic-Bold.ttf' },
}

export type Family = keyof typeof faces

const files = new Map<string, Promise<string>>()

/** A new document in points with the page's own fonts; only the letters that it uses end up in its file. */
export async function newPdf(width = a4.width, height = a4.height): Promise<jsPDF> {
  const orientation = width > height ? 'landscape' : 'portrait'
  const pdf = new jsPDF({ unit: 'pt', format: [width, height], orientation, compress: true })
  const fonts = (Object.keys(faces) as Family[]).flatMap((family) =>
    (['normal', 'bold'] as const).map((weight) => ({ family, weight, file: faces[family][weight] })),
  )
  const contents = await Promise.all(fonts.map(({ file }) => fontFile(file)))
  fonts.forEach(({ family, weight, file }, place) => {
    pdf.addFileToVFS(file, contents[place])
    pdf.addFont(file, family, weight)
  })
  return pdf
}

/** Adds one more of the page's font files to a document, as a family of that name. */
export async function addFont(pdf: jsPDF, name: string): Promise<void> {
  pdf.addFileToVFS(`${name}.ttf`, await fontFile(`${name}.ttf`))
  pdf.addFont(`${name}.ttf`, name, 'normal')
}

/** Read once for all documents; a file that failed is asked for again. */
function fontFile(name: string): Promise<string> {
  const known = files.get(name)
  if (known) return known
  const file = readFont(name)
  files.set(name, file)
  file.catch(() => files.delete(name))
  return file
}

async function readFont(name: string): Promise<string> {
  const answer = await fetch(`/assets/fonts/${name}`)
  if (!answer.ok) throw new Error(`Font ${name}: ${answer.status}`)
  const bytes = new Uint8Array(await answer.arrayBuffer())
  let text = ''
  for (let at = 0; at < bytes.length; at += 8192) text += String.fromCharCode(...bytes.subarray(at, at + 8192))
  return text
}
