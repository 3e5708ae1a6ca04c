/** All that an element needs of the page's styles to look the same in a document of its own, fonts included. */
export const stylesOf = async (drawn: HTMLElement): Promise<string> => (await embeddedFonts()) + rulesOf(drawn)

/** The rules that reach the element. Those in layers come first, as they give way to all others. */
function rulesOf(drawn: HTMLElement): string {
  const layered: string[] = []
  const others: string[] = []
  const gather = (rules: CSSRuleList, into: string[]) => {
    for (const rule of rules) {
      if (rule instanceof CSSStyleRule) {
        if (reaches(rule.selectorText, drawn)) into.push(rule.cssText)
      } else if (rule instanceof CSSLayerBlockRule) gather(rule.cssRules, layered)
    }
  }
  for (const sheet of document.styleSheets) gather(sheet.cssRules, others)
  return [...layered, ...others].join('')
}

const reaches = (selector: string, drawn: HTMLElement) =>
  drawn.matches(selector) || drawn.querySelector(selector) !== null

const embedded = new Map<string, Promise<string>>()

/**
 * The style sheet's font rules of everything that the page has loaded so far, with the fonts themselves inside: a
 * picture drawn from markup may fetch nothing.
 */
export async function embeddedFonts(): Promise<string> {
  const loaded = new Set(
    [...document.fonts]
      .filter(({ status }) => status === 'loaded')
      .map(({ family, weight }) => fontKey(family, weight)),
  )
  const rules = [...document.styleSheets]
    .flatMap((sheet) => [...sheet.cssRules].map((rule) => ({ rule, sheet })))
    .filter(({ rule }) => rule instanceof CSSFontFaceRule && loaded.has(ruleKey(rule)))
  return (await Promise.all(rules.map(({ rule, sheet }) => embed(rule.cssText, sheet.href ?? document.baseURI)))).join(
    '',
  )
}

const fontKey = (family: string, weight: string) => `${family.replace(/["']/g, '')} ${weight}`

const ruleKey = ({ style }: CSSFontFaceRule) =>
  fontKey(style.getPropertyValue('font-family'), style.getPropertyValue('font-weight'))

/** Each font is fetched once; one that fails is asked for again the next time. */
function embed(rule: string, base: string): Promise<string> {
  const known = embedded.get(rule)
  if (known) return known
  const address = /url\("?([^")]+)"?\)/.exec(rule)?.[1]
  const made = address
    ? toDataUrl(new URL(address, base).href).then((data) => rule.replace(address, data))
    : Promise.resolve(rule)
  embedded.set(rule, made)
  made.catch(() => embedded.delete(rule))
  return made
}

/** A file of the page, or any blob, as an address that carries its content. */
export async function toDataUrl(source: string | Blob): Promise<string> {
  if (typeof source === 'string') {
    if (source.startsWith('data:')) return source
    const answer = await fetch(source)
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
