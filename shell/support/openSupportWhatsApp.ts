/*
 * Builds a WhatsApp link to the support number and opens it.
 */
import { openOutside, supportNumber } from '../../kit/files/openOutside.ts'
import { whatsAppLink } from '../../kit/formats/whatsApp.ts'

export const openSupportWhatsApp = (text: string): boolean => openOutside(whatsAppLink(supportNumber, text))
