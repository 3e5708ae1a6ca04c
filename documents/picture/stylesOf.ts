import { embeddedFontsOf } from './fonts.ts'

/** All that an element needs of the page's styles to look the same in a document of its own, fonts included. */
export const stylesOf = async (drawn: HTMLElement): Promise<string> => (await embeddedFontsOf(drawn)) + rulesOf(drawn)

/** The CSS rules that match the element or its children. Layered rules come first, since all others override them. */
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

function reaches(selector: string, drawn: HTMLElement): boolean {
  // Elements never match the selector of a rule for what CSS draws before or after them.
  const ofElements = selector.replace(/(?<=[\w\])])::(before|after)/g, '')
  return drawn.matches(ofElements) || drawn.querySelector(ofElements) !== null
}
