/** Characters that markup cannot hold, as a scanner may leave them in a name. Tab and line ends stay. */
// biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
const controlCharacters = /[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g

export const withoutControlCharacters = (text: string): string => text.replace(controlCharacters, '')
