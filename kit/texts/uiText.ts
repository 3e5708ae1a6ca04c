import { texts, type UiTextKey } from './texts.ts'

/** The languages the user can choose from, by the code that is stored. */
export const uiLanguages = [
  { code: 'en', name: 'English' },
  { code: 'ur', name: 'Roman Urdu' },
  { code: 'ur-Arab', name: 'اردو' },
  { code: 'es', name: 'Español' },
] as const

/** A text of the general screens in the chosen language; in English for a code that is not known. */
export function uiText(key: UiTextKey, language: string): string {
  const place = uiLanguages.findIndex(({ code }) => code === language)
  return texts[key][Math.max(0, place)]
}

/** `lang` of an element whose text may be in Urdu script: it gets its size, and a reader speaks it right. */
export function scriptLang(text: unknown): 'ur' | undefined {
  return typeof text === 'string' && /[؀-ۿ]/.test(text) ? 'ur' : undefined
}

/** `dir` of an element that is cut to its line: of a long Urdu name the beginning must stay. */
export function lineDirection(text: unknown): 'rtl' | undefined {
  return scriptLang(text) && !/[a-z\d]/i.test(String(text)) ? 'rtl' : undefined
}
