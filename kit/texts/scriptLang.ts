/** `lang` of an element whose text may be in Urdu script: it gets its size, and a reader speaks it right. */
export function scriptLang(text: unknown): 'ur' | undefined {
  return typeof text === 'string' && /[؀-ۿ]/.test(text) ? 'ur' : undefined
}
