/** Characters that markup cannot hold, as a scanner may leave them in a name. Tab and line ends stay. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const controlCharacters = /[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g

export const withoutControlCharacters = (text: string): string => text.replace(controlCharacters, '')

/** A text as it stands in XML, without the characters that XML cannot hold. */
export const escapeXml = (text: string): string =>
  withoutControlCharacters(text.toWellFormed())
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;')
