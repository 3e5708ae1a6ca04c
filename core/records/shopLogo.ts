import { docFamily } from './docFamily.ts'
import { text } from './field.ts'

/** The picture on the shop's receipts and reports, as a data address; empty for none. */
export const shopLogos = docFamily('profile', 'logo', { picture: text() })
export const shopLogoUid = 'logo'
