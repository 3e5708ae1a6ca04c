import { dataAddress } from './dataAddress.ts'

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
    ? dataAddress(new URL(address, base).href).then((data) => rule.replace(address, data))
    : Promise.resolve(rule)
  embedded.set(rule, made)
  made.catch(() => embedded.delete(rule))
  return made
}
