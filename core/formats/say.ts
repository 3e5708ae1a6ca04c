// The program speaks Roman Urdu. A kind that offers English switches the whole page over, the texts that all kinds share included.

/** Picks one of the two forms of a text. */
export type Say = (english: string, romanUrdu: string) => string

let english = false

export const isEnglish = (): boolean => english

/** Called by the kind's shell before it draws, and with false when it goes. */
export function setEnglish(on: boolean): void {
  english = on
}

/** A text in the page's language. Call it when drawing, never when a module loads. */
export const say: Say = (inEnglish, romanUrdu) => (english ? inEnglish : romanUrdu)

/** For code that runs outside the page, such as an operation. */
export const sayIn =
  (inEnglish: boolean): Say =>
  (english, romanUrdu) =>
    inEnglish ? english : romanUrdu
