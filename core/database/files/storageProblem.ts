export const damagedText = 'Dukaan ke data ki file kharab ho gayi hai. Backup file se data wapas layein.'

const texts = {
  damaged: damagedText,
  busy: 'Tallivo pehle se kisi aur window ya tab mein khula hua hai. Usay band karein, phir dobara koshish karein.',
  // an iPhone that slept for long may have let go of the files until the page is loaded again
  full: 'Computer ki storage bhar gayi hai ya kaam nahi kar rahi, is liye yeh save nahi hua. Kuch files hata kar dobara koshish karein. Phone par Tallivo band kar ke dobara kholein.',
  notSecure:
    'Is page ka address "https://" se shuru hona chahiye: "http://" par browser dukaan ka data nahi rakhta. Sahi address server chalane wale se lein.',
  refused:
    'Browser is page ko data rakhne nahi de raha. Private window band karein ya browser ki storage settings dekhein.',
}

/** SQLITE_CORRUPT and SQLITE_NOTADB; Node adds the kind of damage in the upper bits. */
const damages = [11, 26]

export const isDamageCode = (code = 0): boolean => damages.includes(code & 0xff)

/** Whether a database file is damaged, in the page or in Node. */
export const isDamage = (error: unknown): boolean =>
  Object(error).message === damagedText || isDamageCode(Object(error).errcode)

/** A failure of the device's storage, in words that a shopkeeper can act on. */
export const storageProblem = (problem: keyof typeof texts, cause?: unknown): Error =>
  new Error(texts[problem], { cause })
