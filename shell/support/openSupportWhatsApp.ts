import { openOutside } from '../../kit/files/openOutside.ts'
import { whatsAppLink } from '../../kit/formats/whatsAppLink.ts'

/** The support team's number, a setting of the build; without one there is no chat to offer. */
export const supportNumber: string = import.meta.env.VITE_TALLIVO_SUPPORT ?? ''

export const openSupportWhatsApp = (text: string): boolean => openOutside(whatsAppLink(supportNumber, text))
