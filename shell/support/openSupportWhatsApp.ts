import { openOutside } from '../../kit/files/openOutside.ts'
import { whatsAppLink } from '../../kit/formats/whatsAppLink.ts'
import { supportNumber } from '../../kit/supportNumber.ts'

export const openSupportWhatsApp = (text: string): boolean => openOutside(whatsAppLink(supportNumber, text))
