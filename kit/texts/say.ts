// Where the page's own texts look for it.
export { isEnglish, type Say, say, sayIn, setEnglish } from '#core/formats/say.ts'
