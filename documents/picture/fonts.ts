/** Urdu and emoji, which come from the fallback fonts of a font list. */
const fallbackCharacters = /[\p{scx=Arabic}\p{Extended_Pictographic}\p{Regional_Indicator}]/gu

/**
 * Waits for the fonts of an element. Layout starts loading only the first font of each list; the browser would ask for
 * a fallback font a frame after that one has arrived, too late for the picture.
 */
export async function loadFonts(root: HTMLElement): Promise<void> {
  const page = root.ownerDocument
  root.getBoundingClientRect()
  const loading: Promise<unknown>[] = [page.fonts.ready]
  const texts = page.createTreeWalker(root, NodeFilter.SHOW_TEXT)
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    const characters = text.nodeValue?.match(fallbackCharacters)
    if (!characters) continue
    const { fontWeight, fontFamily } = getComputedStyle(text.parentElement!)
    loading.push(page.fonts.load(`${fontWeight} 12px ${fontFamily}`, characters.join('')))
  }
  // a font that fails to load must not stop the document
  await Promise.allSettled(loading)
}

const embedded = new Map<string, Promise<string>>()

/** The fonts that the page has loaded and that a text may need. */
function fontsFor(text: string): FontFace[] {
  const codePoints = [...new Set(text)].map((character) => character.codePointAt(0)!)
  return [...document.fonts].filter(
    ({ status, unicodeRange }) => status === 'loaded' && coversAny(unicodeRange, codePoints),
  )
}

/** The same for an element: only the families and weights in which its texts are drawn. The page has many more. */
export async function embeddedFontsOf(drawn: HTMLElement): Promise<string> {
  const families = new Set<string>()
  const weights = new Set<string>()
  const texts = document.createTreeWalker(drawn, NodeFilter.SHOW_TEXT)
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    if (!text.nodeValue?.trim()) continue
    const { fontFamily, fontWeight } = getComputedStyle(text.parentElement!)
    for (const family of fontFamily.split(',')) families.add(nameOf(family))
    weights.add(fontWeight)
  }
  const fonts = fontsFor(drawn.textContent).filter(({ family }) => families.has(nameOf(family)))
  // a weight that a family lacks is drawn with a near one
  const lacksSome = (family: string) =>
    [...weights].some((weight) => !fonts.some((font) => font.family === family && font.weight === weight))
  const needed = fonts.filter(({ family, weight }) => weights.has(weight) || lacksSome(family))
  return (await embeddedRules(needed)).join('')
}

const nameOf = (family: string) => family.replace(/["']/g, '').trim()

/** The font rules for a text, each with its font file inside: a picture drawn from markup cannot fetch anything. */
export const embeddedFonts = async (text: string): Promise<string> => (await embeddedRules(fontsFor(text))).join('')

/**
 * Hidden markup that makes an SVG picture load its fallback fonts. The picture waits only for the font files that its
 * first layout asks for, which is one for each font list. So every file gets a name and an element of its own.
 */
export async function fontPreloads(text: string): Promise<string> {
  const characters = text.match(fallbackCharacters)
  if (!characters) return ''
  const fonts = fontsFor(characters.join('')).filter(({ family }) => /Urdu|Emoji/.test(family))
  const preloads = (await embeddedRules(fonts)).map(
    (rule, index) =>
      `<style>@font-face{font-family:preload${index};src:${/url\([^)]+\)/.exec(rule)![0]}}</style>` +
      `<p style="font-family:preload${index}">.</p>`,
  )
  return `<div xmlns="http://www.w3.org/1999/xhtml" style="position:absolute;visibility:hidden">${preloads.join('')}</div>`
}

function embeddedRules(fonts: readonly FontFace[]): Promise<string[]> {
  const keys = new Set(fonts.map(({ family, weight, unicodeRange }) => fontKey(family, weight, unicodeRange)))
  return Promise.all(
    [...document.styleSheets].flatMap((sheet) =>
      [...sheet.cssRules]
        // each once, also where two style sheets bring the same font
        .filter((rule) => rule instanceof CSSFontFaceRule && keys.delete(ruleKey(rule)))
        .map((rule) => embed(rule.cssText, sheet.href ?? document.baseURI)),
    ),
  )
}

/** `ranges` as the browser writes them: "U+30-39, U+A9". */
const coversAny = (ranges: string, codePoints: readonly number[]) =>
  ranges.split(',').some((range) => {
    const [first, last = first] = range.match(/[\dA-F]+/gi)!.map((hex) => Number.parseInt(hex, 16))
    return codePoints.some((codePoint) => codePoint >= first && codePoint <= last)
  })

const fontKey = (family: string, weight: string, ranges: string) => `${nameOf(family)} ${weight} ${ranges}`

const ruleKey = ({ style }: CSSFontFaceRule) =>
  fontKey(
    style.getPropertyValue('font-family'),
    style.getPropertyValue('font-weight'),
    style.getPropertyValue('unicode-range') || 'U+0-10FFFF',
  )

/** Each font is fetched once; one that fails is asked for again the next time. */
function embed(rule: string, base: string): Promise<string> {
  const known = embedded.get(rule)
  if (known) return known
  const url = /url\("?([^")]+)"?\)/.exec(rule)?.[1]
  const loading = url
    ? toDataUrl(new URL(url, base).href).then((data) => rule.replace(url, data))
    : Promise.resolve(rule)
  embedded.set(rule, loading)
  loading.catch(() => embedded.delete(rule))
  return loading
}

/** A blob, or what lies at an address of the program, as a data URL. */
export async function toDataUrl(source: string | Blob): Promise<string> {
  if (typeof source === 'string') {
    if (source.startsWith('data:')) return source
    const answer = await fetch(source, { mode: 'same-origin' })
    if (!answer.ok) throw new Error(`${source}: ${answer.status}`)
    return toDataUrl(await answer.blob())
  }
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(source)
  })
}
