/** The address that opens WhatsApp with a message written. Without a number the user chooses the chat there. */
export function whatsAppLink(number: string, text: string): string {
  return `https://api.whatsapp.com/send?${number && `phone=${number}&`}text=${encodeURIComponent(text)}`
}
